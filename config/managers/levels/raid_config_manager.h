/*
 * Gives access to the raid table and to an index of its phases by level and difficulty. Most
 * lookups here walk the rows and compare several fields at once, because a phase number alone does
 * not tell which level and difficulty are meant. The index holds only phase numbers, so a caller
 * goes from GetRaidLevelVODict to GetRaidPhaseByPhaseId for the full row.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/raid.h"

namespace game {

struct RaidLevelVO {
    int32_t level = 0;
    tolvi::OrderedMap<int32_t, std::vector<int32_t>> phase_dict;  // phases by difficulty
};

struct RaidIndex {
    // The key is the level, which each entry repeats in its own field.
    tolvi::OrderedMap<int32_t, RaidLevelVO> levels;

    // Appends to whatever the index already holds, so it must run once on an empty index; a second
    // run would list each phase twice.
    void InitData(const RaidConfigVO& table);
};

// Names one of the rooms in which a phase of a raid is played.
struct RaidLevelRoomVO {
    // None of these fields has a default, so whoever makes one must set all four. In a braced list
    // the level comes last, after the room.
    int32_t phase;
    int32_t difficulty;
    int32_t room_id;
    int32_t level;
};

class RaidConfigManager : public tolvi::ManifestData<RaidConfigManager, RaidConfigVO, RaidIndex> {
  public:
    const RaidConfigVO& GetRaidConfigVO() const { return Data(); }
    const tolvi::OrderedMap<int32_t, RaidLevelVO>& GetRaidLevelVODict() const { return Lookup().levels; }
    // All three numbers are plain integers and their order differs between methods: phase comes
    // first here, while GetSelectMinNum takes the level before the phase.
    const RaidPhases* GetRaidPhaseByPhaseId(int32_t phase, int32_t level, int32_t difficulty) const {
        return FirstWhere(Data().raid_phases, &RaidPhases::phase, phase, &RaidPhases::level, level,
                          &RaidPhases::difficulty, difficulty);
    }
    const RaidShowRewards* GetRaidPhaseRewards(int32_t phase, int32_t level, int32_t difficulty) const {
        return FirstWhere(Data().show_rewards, &RaidShowRewards::phase, phase, &RaidShowRewards::level, level,
                          &RaidShowRewards::difficulty, difficulty);
    }
    // Needs the room id as well; BattleOf leaves it out and takes the first room of the phase.
    const RaidPhaseRoom* GetPhaseRoom(const RaidLevelRoomVO& room) const {
        return FirstWhere(Data().phase_rooms, &RaidPhaseRoom::phase, room.phase, &RaidPhaseRoom::level,
                          room.level, &RaidPhaseRoom::difficulty, room.difficulty, &RaidPhaseRoom::room_id,
                          room.room_id);
    }
    const tolvi::Rows<RaidExchangeShop>& GetRaidExchangeShops() const { return Data().exchange_shop; }
    const tolvi::RowMap<int32_t, RaidRewardsPool>& GetRewardsPoolDict() const { return Data().rewards_pool; }
    const tolvi::Rows<RaidWinners>& GetWinnersList() const { return Data().winners; }
    // The fewest heroes to choose for choice `index`; 0 when nothing is said about it.
    int32_t GetSelectMinNum(int32_t index, int32_t level, int32_t phase, int32_t difficulty) const;
};

}  // namespace game
