#pragma once

#include <cstdint>
#include <initializer_list>
#include <utility>
#include <vector>

#include "battle/raid/raid_message.h"
#include "net/messages/battle_records.h"

namespace game {

// The robots of one room, when a phase wants something of its players that no other battle does: votes,
// tasks, riddles. They fight by themselves (battle/robots). A phase says how they answer, by
// RaidPhase::answer, which is called once a second in each room and may ask all that screens may ask.
//
//     void Agree(RaidRobots& robots) {
//         if (RaidSyncMeaasgeManager::Instance().Now()->GetCurrentMakeCannonReadyFailTimeIndex() < 0) return;
//         for (const int32_t robot : robots.session_ids)
//             robots.Do(robot, command::agree_raid_make_cannon_ready_enemy(true));
//     }
class RaidRobots {
  public:
    using Actions = std::vector<D2D_PlayerActionsVO>;

    // Others may wait for players who have lost their connection: it's as if they were robots.
    RaidRobots(int32_t room, int32_t now, std::vector<int32_t> robots, std::vector<int32_t> lost = {});

    const int32_t room_index;
    const int32_t frame;
    const std::vector<int32_t> lost_players;
    const std::vector<int32_t> session_ids;  // with those

    // Who else fights in their room, and may decide for them. Nobody waits for who has left.
    std::vector<int32_t> People() const;

    // With the next frame.
    void Do(int32_t session_id, D2D_CommondVO command);
    // The same for what all rooms hear.
    void Tell(int32_t session_id, SyncMeaasgeType type, std::initializer_list<RaidValue> values = {});

    Actions TakeActions() { return std::exchange(actions_, {}); }

  private:
    Actions actions_;
};

}  // namespace game
