// For --screen: what can be bought, ways to pay, and what nobles get.
#include "app/feature.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "ui/payment/confirm_order_ui.h"
#include "ui/payment/gift_custom_ui.h"
#include "ui/payment/pay_pop_ui.h"
#include "ui/payment/vip_shop_ui.h"

namespace game {

namespace {

void ShowOrder(ConfirmOrderUI& screen) {
    screen.Open({.ProductName = "一袋勾玉", .ProductPrice = 600, .Rid = "gems_60"});
}
template <class Screen>
void OpenPopUp(Screen& screen) {
    screen.Open();
}
void ShowCustomGift(GiftCustomUI& screen) {
    DailyPackVO pack;
    pack.icon = "item/backpack";
    pack.item_rewards.Add() = {.id = 100001, .count = 3};
    for (const int32_t id : {100002, 100003, 600400}) pack.item_pool2.Add() = {.id = id, .count = 1};
    for (const int32_t id : {100013, 100101}) pack.item_pool3.Add() = {.id = id, .count = 2};
    screen.Open(pack);
}
void ShowNoble(NoblePrivilegeUI& page) {
    Store<UserCurrentDBVO>().noble_level = 1;
    Store<UserCurrentDBVO>().noble_exp = 120;
    page.UpdateRewards(3);
}
template <int32_t id>
void ShowPreview(NobleRewardPreview& preview) {
    preview.Show(ItemAnyInfo::OfItem(id, 1), 1);
}
void ShowNobleLevels(VipShopUI& shop) {
    shop.Open();
    shop.nobleScoreSystemUI->Open();
}
void ShowWelfare(VipShopUI& shop) {
    Store<UserCurrentDBVO>().noble_level = 4;
    shop.Open();
    shop.nobleWelfareUI->Open();
}
void ShowTrack(RechargeTrack& track) {
    Store<UserCurrentDBVO>().vip_exp = 640;
    track.Object().SetActive(true);
    track.UpdateRewardList({60});
}

constexpr TrialRow trials[] = {
    Trial<VipShopUI, ShowNobleLevels>("test/noble_levels"),
    Trial<VipShopUI, ShowWelfare>("test/noble_welfare"),
    Trial<NoblePrivilegeUI, ShowNoble>("test/noble"),
    Trial<NobleRewardPreview, ShowPreview<401301>>("test/noble_sky"),
    Trial<NobleRewardPreview, ShowPreview<400501>>("test/noble_frame"),
    Trial<NobleRewardPreview, ShowPreview<400201>>("test/noble_name"),
    Trial<NobleRewardPreview, ShowPreview<400102>>("test/noble_card"),
    Trial<NobleRewardPreview, ShowPreview<900021>>("test/noble_pet"),
    Trial<NobleRewardPreview, ShowPreview<1200002>>("test/noble_map"),
    Trial<RechargeTrack, ShowTrack>("test/recharge_track"),
    Trial<GiftCustomUI, ShowCustomGift>("test/custom_gift"),
    Trial<ConfirmOrderUI, ShowOrder>("test/order"),
    Trial<PayPopPCUI, OpenPopUp<PayPopPCUI>>("test/pay_on_page"),
    Trial<PayPopAndroidUI, OpenPopUp<PayPopAndroidUI>>("test/pay_on_phone"),
    Trial<VipShopUI, OpenPopUp<VipShopUI>>("test/vip_shop"),
};

}  // namespace

namespace features {
extern const Feature payment_trials{.trials = trials};
}

}  // namespace game
