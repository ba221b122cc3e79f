#pragma once

#include <array>
#include <cstdint>
#include <set>
#include <vector>

#include "ui/battle/raid/player_faces.h"

namespace game {

class RaidLevel4VoteUI;

// An option: what it brings to each room, and who is for it.
class RaidLevel4VoteItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    struct Option {
        int32_t index = 0;
        std::string title;
        std::array<std::string, 2> of_rooms;  // in words
        std::vector<int32_t> voters;
        bool is_chosen = false;
    };
    void SetData(const Option& option);

    Widget<RaidLevel4VoteUI> voteUI;  // around it
    Widget<Button> choose_button;
    Widget<Text> name_text;
    std::array<Widget<Text>, 2> team_texts;
    Widget<PlayerFaces> faces;

  private:
    int32_t choice_ = -1;
};

// Before each life of the king both rooms vote: one on where he goes, the other one on perks. The player sees
// both votes, and takes part in that of his room.
class RaidLevel4VoteUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t exit_time_index, int32_t vote_type);
    // Shows the vote again that was closed.
    void Reopen();
    void Close() { Object().SetActive(false); }
    // A player has chosen, perhaps for the second time.
    void UpdateVoter(int32_t session_id, int32_t choice);
    void SelectChoice(int32_t choice);
    bool IsVoteFinished() const;
    // What perks do, in a line. Ids below 0 are none.
    static std::string TextOfPerks(const std::vector<int32_t>& hykes_ids);

    Widget<SceneObject> window_gob;
    Widget<Text> title_text, cd_text, note_text;
    Widget<Button> close_button;
    std::array<Widget<RaidLevel4VoteItem>, 3> vote_items;
    Widget<Button> switch_btn, vote_btn;

  private:
    void OnSwitchClick();
    void OnVoteClick() const;
    void Draw();

    int32_t exit_time_index_ = -1;  // frame
    int32_t self_vote_type_ = 0, vote_type_ = 0;
    int32_t selected_choice_ = -1;
    // For each option the session ids of the own room's players. Kept here, as the battle forgets them once
    // it has counted, while the other room may still vote.
    std::vector<std::set<int32_t>> votes_;
};

}  // namespace game
