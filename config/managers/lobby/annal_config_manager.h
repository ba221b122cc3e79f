/*
 * Finds the annals of heroes, their states, and the tasks with the cost of refreshing them. Most
 * rows come straight from the table; the test for skins and the states of a hero use AnnalIndex,
 * which is derived from that same table.
 */
#pragma once

#include <cstdint>
#include <vector>

#include "base/ordered_set.h"
#include "base/storage/manifest_data.h"
#include "config/managers/lookup.h"
#include "config/records/player.h"

namespace game {

struct AnnalIndex {
    tolvi::OrderedSet<int32_t> skins;
    RowGroups<int32_t, AnnalState> states;  // by hero config id

    void InitData(const AnnalConfigVO& table);
};

// The stories of heroes, told stage by stage.
class AnnalConfigManager : public tolvi::ManifestData<AnnalConfigManager, AnnalConfigVO, AnnalIndex> {
  public:
    const AnnalHero* TryGetAnnalHero(int32_t hero_id) const { return Data().annal_hero.Find(hero_id); }
    const std::vector<const AnnalState*>& TryGetHeroAnnalList(int32_t hero_id) const {
        return FindAll(Lookup().states, hero_id);
    }
    bool IsAnnalSkin(int32_t skin_id) const { return Lookup().skins.Has(skin_id); }
    const TaskPool* TryGetTaskVO(int32_t id) const { return Data().task_pool.Find(id); }
    const tolvi::Rows<ItemRewardConfigVO>& GetCostItem() const { return Data().cost_item; }
    // From this one on, all refreshes of tasks cost the same.
    int32_t GetTaskRefreshLimit() const {
        // The position of the last row: 5 rows give 4, and an empty table gives -1.
        return static_cast<int32_t>(Data().refresh_cost_resource.Count()) - 1;
    }
    // Past the limit the last row keeps serving: with 5 rows, 4 and 9 cost the same.
    const ResourceCountVO* GetTaskRefreshCostData(int32_t refresh_time) const {
        return NearestRow(Data().refresh_cost_resource, refresh_time);
    }
};

}  // namespace game
