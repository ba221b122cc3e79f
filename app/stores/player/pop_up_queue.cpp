#include "app/stores/player/pop_up_queue.h"

#include <algorithm>

namespace game {

void PopUpQueue::AddAnyPop(AnyUpPopData pop_up) {
    const auto place = std::lower_bound(
        anyUp_PopList.begin(), anyUp_PopList.end(), pop_up.pop_type,
        [](const AnyUpPopData& queued, AnyUpPop_Type type) { return queued.pop_type < type; });
    if (place != anyUp_PopList.end() && place->pop_type == pop_up.pop_type) return;
    anyUp_PopList.insert(place, std::move(pop_up));
}

void PopUpQueue::AddLevelUp(const S2C_UserLevelInfo& reached) {
    const auto waiting = std::ranges::find(anyUp_PopList, AnyUpPop_Type::LEVELUP, &AnyUpPopData::pop_type);
    if (waiting == anyUp_PopList.end())
        return AddAnyPop({.pop_type = AnyUpPop_Type::LEVELUP, .levelupData = reached});
    S2C_UserLevelInfo& told = waiting->levelupData;
    told.level = reached.level;
    told.exp = reached.exp;
    const auto add = [](auto& rewards, const auto& more) {
        rewards.insert(rewards.end(), more.begin(), more.end());
    };
    add(told.up_level_reward_resource, reached.up_level_reward_resource);
    add(told.up_level_reward_items, reached.up_level_reward_items);
}

}  // namespace game
