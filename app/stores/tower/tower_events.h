#pragma once

#include <cstdint>

#include "base/event.h"

namespace game {

struct S2C_TeamTowerInfo;

// Kinds of things in a climb, as S2C_TowerReward has them, and the resources among them.
enum class TowerItemType : int32_t { resource = 1, collect = 2, recruit = 3, equip = 4, other = 5, hero = 6 };
enum class TowerResourceType : int32_t { gold = 1, soul = 2, hp = 3, exp = 4 };

// Something that a climb has gained or lost.
struct TowerItemInfo {
    TowerItemType type = TowerItemType::resource;
    int32_t id = 0;     // a TowerResourceType, or that of the thing
    int32_t count = 0;  // of a resource: the difference

    bool operator==(const TowerItemInfo&) const = default;
};

}  // namespace game

namespace game::EVENT_DEFINE {

EVENT(TOWER_REFRESH_RESOURCE)
EVENT(TOWER_ITEM_CHANGE_TIP, TowerItemInfo)
EVENT(TOWER_COLLECT_REWARD_TIP, TowerItemInfo)
EVENT(TOWER_UPDATE_TEAMMATE)
EVENT(TOWER_TEAM_CLIMB, S2C_TeamTowerInfo)  // goes on, or begins

}  // namespace game::EVENT_DEFINE
