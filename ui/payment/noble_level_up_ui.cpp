#include "ui/payment/noble_level_up_ui.h"

#include <string>
#include <vector>

#include "app/text/reward_lists.h"
#include "app/text/text_of.h"
#include "config/managers/items/shop_config_manager.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/rewards/reward_tips.h"

namespace game {

void NobleLevelUpUI::Open(int32_t oldLvl, int32_t lvl) {
    const auto levels = ShopConfigManager::Instance().GetMoneyRewardList(oldLvl + 1, lvl);
    if (levels.empty() || !MainSceneCanvasUI::Instance()) return;
    RewardPage page{
        .title = TextOf("NOBLE_LEVEL", {std::to_string(lvl)}),
        .note = TextOf("NOBLE_PRESENTS"),
        .extra_title = TextOf("NOBLE_WEEKLY"),
        .extra = RewardLists::GetAnyInfoList(levels.back()->week_resource, levels.back()->week_item_rewards),
        .noble_level = lvl};
    for (const MoneyRewardVO* level : levels) {
        for (ItemAnyInfo& present : RewardLists::GetAnyInfoList(level->resource, level->item_rewards))
            page.rewards.push_back(std::move(present));
    }
    RewardTips::Instance().Add(std::vector{page});
}

}  // namespace game
