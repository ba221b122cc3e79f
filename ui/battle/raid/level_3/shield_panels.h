#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <vector>

#include "ui/battle/raid/player_faces.h"

namespace game {

class RaidShieldTransVotingUI;

// A room to which a shield could go, and the players who are for it.
class RaidShieldVoterTeamItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t room_index, const std::vector<int32_t>& votes);
    void SetChoose(bool is_chosen) { choose_gob.SetActive(is_chosen); }

    Widget<RaidShieldTransVotingUI> votingUI;  // around it
    Widget<Button> choose_button;
    Widget<SceneObject> choose_gob;
    Widget<Text> room_text;
    Widget<PlayerFaces> faces;

  private:
    int32_t room_index_ = -1;
};

// The room votes on who gets one of its shields.
class RaidShieldTransVotingUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    using Votes = std::map<int32_t, int32_t>;  // rooms by session id
    void Open(int32_t end_time_index, int32_t length);
    void UpateVote(const Votes& votes);
    void ChooseRoomIndex(int32_t room_index);
    void Close() { Object().SetActive(false); }

    Widget<Text> title_text, cd_text, tips_text;
    Widget<ProgressBar> cd_bar;
    std::array<Widget<RaidShieldVoterTeamItem>, 3> teamItems;  // by room
    Widget<Button> vote_button;

  private:
    void VoteClick();

    int32_t choose_room_index_ = 0;
};

// The scales of the black dragon that all rooms share: a player who holds one can hurt it.
class RaidDispelUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open();
    void UpdateInfo(int32_t count);
    void Close() { Object().SetActive(false); }
    static bool HoldsOne();  // the own player

    Widget<Text> desc_text;
    std::array<Widget<SceneObject>, 4> items;
    Widget<Button> close_button, receive_button, trans_button;

  private:
    void Send(int32_t value);
    void Draw();
    bool IsLocked() const;

    int32_t count_ = 0;
    double locked_until_ = 0;  // seconds
    bool was_locked_ = false;  // when it was drawn
};

}  // namespace game
