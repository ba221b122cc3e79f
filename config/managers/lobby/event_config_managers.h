/*
 * Serves two separate tables: one for the rewards, times and costs of the arena, the other for the
 * tasks that heroes are sent on. Only the awards for pairs have an index, a ready list that can be
 * asked by position; the other getters read their table directly.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/events.h"
#include "config/records/hero_growth.h"

// Events of the lobby that last for a while.
namespace game {

struct EventIndex {
    std::vector<const PVP2V2AwardVO*> pvp2v2_awards;

    void InitData(const EventConfigVO& table) { pvp2v2_awards = AllRows(table.pvp_2v2_award); }
};

// The arena, alone and in pairs.
class EventConfigManager : public tolvi::ManifestData<EventConfigManager, EventConfigVO, EventIndex> {
  public:
    // Collects the rows into a new vector at each call, as GetArenaRankReward does, whereas
    // GetPVP2v2Reward returns a list that is already held.
    std::vector<const EventRewardInfoVO*> GetArenaReward() const { return AllRows(Data().reward_info); }
    const EventRewardInfoVO* GetRewardInfoVo(int32_t id) const { return Data().reward_info.Find(id); }
    std::vector<const EventRankAwardVO*> GetArenaRankReward() const { return AllRows(Data().rank_award); }
    const std::vector<int32_t>& GetActivityStartTime() const { return Data().start_time; }
    const std::vector<int32_t>& GetActivityEndTime() const { return Data().end_time; }
    int32_t GetShowHeroSpine() const { return Data().show_hero_id; }

    // A position in this list, from 0, is what GetPVP2v2RewardInfoVo takes as its id.
    const std::vector<const PVP2V2AwardVO*>& GetPVP2v2Reward() const { return Lookup().pvp2v2_awards; }
    // By position, whatever its id.
    const PVP2V2AwardVO* GetPVP2v2RewardInfoVo(int32_t id) const { return ItemAt(GetPVP2v2Reward(), id); }
    const tolvi::Rows<ResourceCountVO>& GetPVP2V2ResourcesCost() const {
        return Data().pvp_2v2_resource_cost;
    }
    int32_t GetPVP2V2LoseNum() const { return Data().pvp_2v2_lose_num; }
};

// Heroes that are away on tasks.
class DispatchConfigManager : public tolvi::ManifestData<DispatchConfigManager, HeroDispatchVO> {
  public:
    // These keys are the values that GetDispatchVO takes as its level.
    const std::vector<int32_t>& GetDispatchMapIds() const { return Data().dispatch.Keys(); }
    const DispatchVO* GetDispatchVO(int32_t level) const { return Required(Data().dispatch, level); }
    const DispatchTaskVO* GetDispatchTaskVO(int32_t id) const { return Data().dispatch_task.Find(id); }
    // Compares the id field of the rows in turn, so the first one that fits is taken.
    const DispatchTaskPoolVO* GetDispatchTaskPoolVO(int32_t id) const {
        return FirstWhere(Data().dispatch_task_pool, &DispatchTaskPoolVO::id, id);
    }
};

}  // namespace game
