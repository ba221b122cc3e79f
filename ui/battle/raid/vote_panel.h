#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "ui/battle/hud/awaited_answer.h"
#include "ui/battle/raid/player_faces.h"

namespace game {

// A question with two answers that the players of a raid decide together.
struct RaidVote {
    struct Side {
        std::string name;
        std::vector<int32_t> players;       // players who have chosen this answer
        std::function<bool()> choose = {};  // sends it, and answers whether it's on its way; null: no button
        bool is_silence = false;            // these players haven't answered yet, and still may

        bool IsChosenBy(int32_t session_id) const;
    };

    std::string title;
    std::string note;  // what follows from the vote
    std::string icon = "vote";
    int32_t voters = 0;         // how many may vote
    int32_t end = -1;           // frame
    int32_t length = 0;         // in frames
    std::array<Side, 2> sides;  // the second is the one that goes on with the phase
    bool counts_missing = true;
    bool answers_once = false;  // a second answer would spoil the vote, however late the first comes back

    bool HasVoted(int32_t session_id) const;
    // How many haven't voted yet.
    int32_t Missing() const;
};

// One answer: the players who are for it, and how large a part of all they are.
class VoteSideItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const RaidVote::Side& side, int32_t voters);

    Widget<Text> name_text, share_text;
    Widget<ProgressBar> bar;
    Widget<PlayerFaces> faces;
    Widget<SceneObject> voted_gob;  // the player himself is for it
};

// Shows a vote at the right edge, so that it leaves the field free. The player may close it, so whoever opens
// it needs a button that brings it back.
//
//     votePanel->Open(vote);  // and again whenever somebody has voted
class VotePanel : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;

    void Open(const RaidVote& vote);
    // Draws the new state, if the panel is open.
    void Update(const RaidVote& vote);
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> window_gob;
    Widget<Picture> vote_icon;
    Widget<Text> titleText, voteTimerText, waitVoterCountText;
    Widget<Button> close_button;
    std::array<Widget<VoteSideItem>, 2> sides;
    std::array<Widget<Button>, 2> choose_buttons;  // the second one is gold, and may be the only one

  private:
    void Choose(size_t side);
    void TakeGap();
    bool IsLocked() const { return is_spent_ || pressed_.IsDue(); }
    void Draw();

    RaidVote vote_;
    AwaitedAnswer pressed_;
    bool is_spent_ = false;    // the only answer that he has
    bool was_locked_ = false;  // when it was drawn
};

}  // namespace game
