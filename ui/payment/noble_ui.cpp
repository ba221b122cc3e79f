#include "ui/payment/noble_ui.h"

#include <algorithm>
#include <vector>

#include "app/stores/player/profile_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "app/text/unlock_conditions.h"
#include "base/string_data.h"
#include "config/managers/items/shop_config_manager.h"

namespace game {

FIELDS(VipShopNoblePanel, txt_level, exp_bar, txt_need_exp);
FIELDS(NoblePrivilegeUI, noblePanel, btn_left, btn_right, reward_template);

namespace {

std::string TextOf(std::string_view key, const std::vector<std::string>& values = {}) {
    return tolvi::StringData::Instance().GetString(key, values);
}

}  // namespace

int32_t VipShopNoblePanel::GetExp(int32_t lv) {
    for (const MoneyRewardVO& row : ShopConfigManager::Instance().GetMoneyRewards()) {
        if (row.level == lv) return row.vip_exp;
    }
    return 0;
}

int32_t VipShopNoblePanel::Highest() {
    const int32_t last = ShopConfigManager::Instance().GetNoblePrivilegeMax();
    return UnlockConditions::IsShowHighVip() ? last
                                             : std::min(last, Store<UserCurrentDBVO>().vip_defaultShow_level);
}

void VipShopNoblePanel::UpdateInfo(int32_t lv, int32_t exp, bool preview) {
    const int32_t highest = Highest();
    const int32_t target = std::min(preview ? lv : lv + 1, highest);
    const int32_t need = GetExp(target);
    const bool is_at_top = !preview && lv >= highest;
    const bool is_reached = is_at_top || exp >= need;
    txt_level->SetValue(TextOf("NOBLE_LEVEL", {std::to_string(lv)}));
    exp_bar->SetValue(is_reached ? 1 : static_cast<float>(exp) / static_cast<float>(need));
    txt_need_exp->SetValue(is_at_top ? TextOf("SYSTEM_TIPS_589")
                           : is_reached
                               ? TextOf("NOBLE_REACHED")
                               : TextOf("NOBLE_NEED", {std::to_string(need - exp), std::to_string(target)}));
}

void NoblePrivilegeUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_left, Bind<&NoblePrivilegeUI::OnBtnLeft>(this));
    Listen(btn_right, Bind<&NoblePrivilegeUI::OnBtnRight>(this));
    Listen(EVENT_DEFINE::REFRESH_USER_INFO, Bind<&NoblePrivilegeUI::Open>(this));
    Open();
}

void NoblePrivilegeUI::Open() {
    UpdateRewards(Store<UserCurrentDBVO>().noble_level + 1);
}

void NoblePrivilegeUI::UpdateRewards(int32_t cur_lv) {
    const UserCurrentDBVO& player = Store<UserCurrentDBVO>();
    const int32_t highest = VipShopNoblePanel::Highest();
    cur_preview_level_ = std::max(1, std::min(cur_lv, highest));
    btn_left.SetActive(cur_preview_level_ > 1);
    btn_right.SetActive(cur_preview_level_ < highest);
    noblePanel->UpdateInfo(cur_preview_level_, player.noble_exp, true);

    struct Reward {
        ItemAnyInfo item;
        int32_t level;
    };
    std::vector<Reward> rewards;
    for (const MoneyRewardVO& row : ShopConfigManager::Instance().GetMoneyRewards()) {
        if (row.level > cur_preview_level_) break;
        for (const ItemRewardConfigVO& reward : row.item_rewards)
            rewards.push_back({ItemAnyInfo::OfItem(reward.id, reward.count), row.level});
    }
    // First what is still to come, each time from the highest level down.
    const auto order = [&](const Reward& reward) {
        return reward.level > player.noble_level ? reward.level : reward.level - 1000;
    };
    std::stable_sort(rewards.begin(), rewards.end(),
                     [&](const Reward& a, const Reward& b) { return order(a) > order(b); });
    rewards_.Show(reward_template, rewards, [&](RewardItem& cell, const Reward& reward) {
        cell.SetData(reward.item);
        cell.SetGeted(reward.level <= player.noble_level);
    });
}

}  // namespace game
