#pragma once

#include <cstdint>
#include <span>

#include "base/make.h"
#include "battle/raid/raid_message.h"
#include "battle/raid/raid_sync.h"
#include "battle/raid/raid_vo.h"

namespace game {

class RaidRobots;

// A phase of a raid: what it does with the messages between the rooms, and its two machines. It stands in a
// file of its own, *_phase.cpp below battle/raid, which the build finds:
//
//     constexpr RaidPhase cannon_rows[] = {{.level = 1, .phase = 1, .routes = RaidL1P2SyncManager,
//                                           .battle = make_raid_vo<RaidLevel1Phase2VO>,
//                                           .sync = make_raid_sync_vo<RaidSyncP2VO>}};
//
//     namespace raid_phases {
//     extern const RaidPhaseRows cannon = cannon_rows;  // cannon_phase.cpp
//     }
struct RaidPhase {
    int32_t level = 0;  // from 1
    int32_t phase = 0;  // from 0
    std::span<const RaidRoute> routes;
    engine::Shared<RaidBasicVO> (*battle)(const RaidRoom& room) = nullptr;
    engine::Shared<RaidSyncBasicVO> (*sync)(const RaidRoom& room) = nullptr;
    // What robots do about its votes and riddles (raid_robots.h); null where it has none.
    void (*answer)(RaidRobots& robots) = nullptr;
    // Whether what a player tells all rooms is true, where only his own one can know. Null: all see it
    // themselves.
    bool (*confirms)(RaidMsg& message) = nullptr;
};

template <class Vo>
engine::Shared<RaidBasicVO> make_raid_vo(const RaidRoom& room) {
    return tolvi::Make<Vo>(room);
}
template <class Vo>
engine::Shared<RaidSyncBasicVO> make_raid_sync_vo(const RaidRoom& room) {
    return tolvi::Make<Vo>(room);
}

using RaidPhaseRows = std::span<const RaidPhase>;
// One for each file.
std::span<const RaidPhaseRows* const> AllRaidPhases();

// One that is still to be built has the common machines, in which nothing happens: it is lost once too many
// enemies are there. The same for a phase that there is not.
const RaidPhase& FindRaidPhase(int32_t level, int32_t phase);

}  // namespace game
