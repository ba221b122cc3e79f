#pragma once

#include <cstdint>
#include <limits>
#include <vector>

#include "base/cell.h"
#include "base/published.h"
#include "battle/loop/state_digest.h"

namespace game {

class RaidRobots;
class RaidSyncBasicVO;

// Whether the raid takes up a challenge: more than half of all its players have to agree until the vote ends.
// Who calls for it agrees.
//
//     vote.Open(now);
//     Hear(EVENT_DEFINE::START_MAKE_CANNON_READY_ENEMY, engine::Bind<&ChallengeBallot::Start>(&vote));
//     Hear(EVENT_DEFINE::AGREE_MAKE_CANNON_READY_ENEMY, engine::Bind<&ChallengeBallot::Agree>(&vote));
//     ...
//     if (vote.Update()) raid_in_game_vo.ChangeNextPhase();
class ChallengeBallot {
  public:
    static constexpr int32_t never = std::numeric_limits<int32_t>::max();

    struct Rules {
        int32_t length_arg;    // of the phase: frames
        int32_t pause_arg;     // frames after a vote that has failed
        bool can_begin_again;  // while one runs, and its answers are gone
    };
    ChallengeBallot(const RaidSyncBasicVO& raid, const Rules& rules) : raid_(raid), rules_(rules) {}

    // From this frame on a vote may be called.
    void Open(int32_t frame);
    void Close() { Open(never); }
    void Start(int32_t session_id);
    void Agree(int32_t session_id, bool is_agree);
    // Once a tick. True when the vote has passed: none may be called until it is opened again.
    bool Update();

    // For screens, too.
    int32_t fail_time_index() const { return fail_time_index_; }  // frame in which it ends; -1 without one
    int32_t next_index() const { return next_index_; }
    std::vector<int32_t> Agreed() const { return *agreed_.Get(); }
    std::vector<int32_t> Refused() const { return *refused_.Get(); }

    void AddTo(StateDigest& digest) const;

  private:
    using Players = tolvi::Published<std::vector<int32_t>>;  // session ids

    const RaidSyncBasicVO& raid_;
    const Rules rules_;
    Players agreed_, refused_;
    tolvi::Cell<int32_t> fail_time_index_ = -1;
    tolvi::Cell<int32_t> next_index_ = never;
};

// Robots agree to whatever somebody calls for. When nobody does, one of this room calls for it. The argument
// is that of the rules.
void AnswerChallenge(RaidRobots& robots, int32_t length_arg, int32_t callers = 0);

}  // namespace game
