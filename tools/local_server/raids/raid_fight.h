#pragma once

#include <condition_variable>
#include <cstdint>
#include <deque>
#include <memory>
#include <mutex>
#include <optional>
#include <stop_token>
#include <thread>
#include <vector>

#include "battle/local_server/raid_room_fight.h"
#include "battle/recordings/battle_replay.h"
#include "tools/local_server/rooms/referee.h"

namespace game {

// The referee of a raid: it fights all of its rooms on a thread of its own, without a picture. It sends each
// room what the others have done, votes for robots, and knows the result. From clients, only the players'
// choices reach other rooms.
class RaidFight final : public Referee {
  public:
    // Takes the records of all rooms with which the raid begins, in their order.
    RaidFight(std::vector<S2C_RaidReadyFinish> rooms, ContentFiles content);

    bool Allows(int32_t part, const D2D_CommondVO& command) const override;
    bool IsReady() override;
    void Judge(std::vector<D2D_SyncFrameAction>& frames) override;
    void StandInFor(std::vector<int32_t> lost, std::vector<int32_t> asleep) override;
    bool KeepsPlaceOf(int32_t part, int32_t player) override;
    void End() override;
    bool HasEnded(int32_t part) const override;
    Payload ResultOf(int32_t part, int32_t last_frame) const override;

  private:
    using Rooms = std::vector<std::unique_ptr<RaidRoomFight>>;
    struct Heard {
        std::vector<D2D_SyncFrameAction> frames;  // of all rooms, with the same number
        RaidActions::Actions claims;              // of players, which come with a later one when they're true
        RaidAbsence absence;
    };
    struct Ended {
        C2S_RaidBattleResult result;
        int32_t frame = 0;
    };

    void Run(const std::stop_token& stop);
    void Fight(const std::stop_token& stop);
    Rooms Begin(const std::stop_token& stop) const;
    std::optional<Heard> Next(const std::stop_token& stop);
    void Confirm(const Rooms& rooms, RaidActions::Actions claims);
    // Returns false when the raid is over.
    bool TakeFrom(const Rooms& rooms, int32_t frame);

    const std::vector<S2C_RaidReadyFinish> ready_;
    const ContentFiles content_;
    const RaidPhase& phase_;

    mutable std::mutex mutex_;
    std::condition_variable_any has_work_;
    std::deque<Heard> heard_;  // still to be fought
    RaidAbsence absence_;
    std::vector<int32_t> left_behind_;        // each has left a room as the last one
    std::vector<RaidActions::Actions> told_;  // to each room, for the next frame
    RaidActions::Actions told_all_;
    int32_t fought_ = 0;                       // the latest frame
    std::vector<std::optional<Ended>> ended_;  // each room
    bool has_begun_ = false, is_left_ = false, is_over_ = false;
    RaidActions::Actions confirmed_;  // of which the rooms haven't heard yet; only for the thread
    std::jthread thread_{[this](const std::stop_token& stop) { Run(stop); }};  // the last one: it uses all
};

}  // namespace game
