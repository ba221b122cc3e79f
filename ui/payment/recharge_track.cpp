#include "ui/payment/recharge_track.h"

#include <algorithm>

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "config/managers/items/shop_config_manager.h"
#include "net/messages/draws.h"
#include "ui/base/number_text.h"

namespace game {

FIELDS(VipMoneyRewardItem, rewardIcons, progress_text, lock_gob, can_get_gob, geted_gob, btn_receive);
FIELDS(RechargeTrack, btn_close, reward_bar, current_bar_text, item_list);

void VipMoneyRewardItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_receive, Bind<&VipMoneyRewardItem::ReceiveBtnClick>(this));
}

void VipMoneyRewardItem::SetData(const Shown& shown) {
    const auto& [reward, is_geted] = shown;
    vip_exp_ = reward->vip_exp;
    const bool is_reached = Store<UserCurrentDBVO>().vip_exp >= vip_exp_;
    ShowNumber(progress_text, vip_exp_);
    lock_gob.SetActive(!is_reached);
    can_get_gob.SetActive(is_reached && !is_geted);
    btn_receive.SetActive(is_reached && !is_geted);
    geted_gob.SetActive(is_geted);
    rewardIcons->SetData(reward->resource, reward->item_rewards);
}

void VipMoneyRewardItem::ReceiveBtnClick() {
    LockUntilAnswer(btn_receive,
                    {S2C_MESSAGE_TYPE::RECHARGE_GET_REWARD, S2C_MESSAGE_TYPE::RECHARGE_GET_REWARD_ERROR});
    Server::Send(C2S_MESSAGE_TYPE::RECHARGE_GET_REWARD, {.int_value = vip_exp_});
}

void RechargeTrack::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, [this] { Object().SetActive(false); });
    UpdateRewardList(reward_state_list_);
}

void RechargeTrack::UpdateRewardList(const std::vector<int32_t>& geted_list) {
    reward_state_list_ = geted_list;
    FillLater(item_list, Bind<&RechargeTrack::FillList>(this));
    UpdateBar();
}

void RechargeTrack::FillList() {
    std::vector<VipMoneyRewardItem::Shown> rewards;
    for (const MoneyRewardVO& reward : ShopConfigManager::Instance().GetMoneyRewards())
        rewards.push_back({&reward, std::ranges::count(reward_state_list_, reward.vip_exp) > 0});
    item_list->SetData(rewards);
}

void RechargeTrack::UpdateBar() {
    std::vector<int32_t> thresholds;
    for (const MoneyRewardVO& reward : ShopConfigManager::Instance().GetMoneyRewards())
        thresholds.push_back(reward.vip_exp);
    const int32_t exp = Store<UserCurrentDBVO>().vip_exp;
    ShowNumber(current_bar_text, exp);
    reward_bar->SetValue(FillOf(exp, thresholds));
}

float RechargeTrack::FillOf(int32_t exp, const std::vector<int32_t>& thresholds) {
    const auto next = std::ranges::find_if(thresholds, [&](int32_t threshold) { return exp < threshold; });
    if (next == thresholds.end()) return 1;
    const int32_t before = next == thresholds.begin() ? 0 : next[-1];
    const float share = static_cast<float>(exp - before) / static_cast<float>(*next - before);
    const auto passed = static_cast<float>(next - thresholds.begin());
    return (passed + share) / static_cast<float>(thresholds.size());
}

}  // namespace game
