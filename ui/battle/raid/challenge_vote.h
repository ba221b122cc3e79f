#pragma once

#include <cstdint>
#include <string>

#include "ui/battle/raid/vote_panel.h"

namespace game {

// Begins a vote of all rooms on something that they can only do together, and shows it: the button that
// starts the vote and rests in between, and the panel with the players' votes, with the way back to it. A
// vote of a single room derives from this class and says where its state is.
//
//     challengeVote->InitData({.wait = args[0], .short_wait = args[1], .vote = args[2], .name = "唤醒"});
class ChallengeVote : public BasicUIScreen {
  public:
    struct Rules {
        int32_t wait = 0;        // frames until the first vote, and after one that has led to something
        int32_t short_wait = 0;  // and after one that has failed
        int32_t vote = 0;        // how long one lasts
        // Keys of texts: the button, the question, and what follows from it.
        std::string name = "RAID_CHALLENGE", title = "SYSTEM_TIPS_1253", note = "RAID_CHALLENGE_NOTE";
        std::string failed = "SYSTEM_TIPS_1255";  // told when nothing has come of it
        std::string icon = "cannon";
    };

    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnStep() override;

    void InitData(const Rules& rules);
    // Whether the vote has passed and its result is under way, so that no other can begin.
    bool IsDecided() const;

    Widget<Button> chongneng_button;  // asks all players
    Widget<SceneObject> cd_gob;       // while it rests, or the player has put a vote away
    Widget<ProgressBar> cd_img;
    Widget<Text> cd_left_text;
    Widget<Button> open_challenge_vote_button;  // brings the panel back
    Widget<VotePanel> challengeVotingUI;

  protected:
    virtual int32_t EndFrame() const;   // of the vote that runs; -1 without one
    virtual int32_t NextFrame() const;  // the first for another one
    virtual RaidVote Vote() const;
    virtual bool Ask() const;  // for one; answers whether that's on its way
    virtual void TakeVote(int32_t session_id, bool is_for);
    const Rules& GetRules() const { return rules_; }

  private:
    void ChallengeChongneng();
    void Start(int32_t session_id);
    void Fail(int32_t kind);
    void ShowWait(int32_t now, int32_t next);

    Rules rules_;
    int32_t time_limit_ = 0;  // frames of the present wait
    bool rests_ = false;
    AwaitedAnswer asked_;  // for a vote
};

}  // namespace game
