#include "app/feature.h"
#include "app/scripts/script_events.h"
#include "app/stores/belongings/new_things_event.h"
#include "app/stores/player/profile_events.h"
#include "app/stores/progress/progress_events.h"
#include "config/records/guild.h"
#include "config/records/shared.h"
#include "net/messages/battle.h"
#include "net/messages/items.h"
#include "ui/base/ui_utils.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/rewards/buy_energy_ui.h"
#include "ui/rewards/currency_item.h"
#include "ui/rewards/resources_tip_ui.h"
#include "ui/rewards/reward_tips.h"
#include "ui/rewards/shop_buy_pop_confirm.h"

namespace game {

namespace {

// ---- what screens share: ./run --screen test/shared

class CurrencyItemSection final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        gold_item->SetReward(0, 128'450, false);
        diamond_item->SetReward(1, 2310, false);
        free_item->SetCostDataWithOut(0, 0, true);
        dear_item->SetCostItemData(100003, 99, true);
    }

  private:
    Widget<CurrencyItem> gold_item, diamond_item, free_item, dear_item;
};
FIELDS(CurrencyItemSection, gold_item, diamond_item, free_item, dear_item);

class RewardIconsSection final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        rewards->SetData(std::vector{ItemAnyInfo::OfResource(0, 5000), ItemAnyInfo::OfItem(100002, 3),
                                     ItemAnyInfo::OfItem(600400, 1, {1})});
    }

  private:
    Widget<RewardIcons> rewards;
};
FIELDS(RewardIconsSection, rewards);

// ---- the popup: ./run --screen test/rewards

const std::vector<S2C_UserResourcesVO> gold = {{.type = 0, .count = 500}, {.type = 1, .count = 20}};
const std::vector<S2C_ItemReward> things = {{600400, 1}, {100001, 3}, {100002, 1}};

void ShowRewards(ResourcesTipUI& screen) {
    std::vector<ItemAnyInfo> rewards = RewardLists::GetAnyInfoList(gold, things);
    rewards.push_back(ItemAnyInfo::OfItem(601900, 1, {1}));
    screen.Show(RewardTips::PageOf(rewards));
}
// For --screen: as many rewards as a battle can bring.
void ShowManyRewards(ResourcesTipUI& screen) {
    S2C_UserReward reward{.resources = gold, .new_heroes = {600400}, .offline_resource = gold};
    for (int i = 0; i < 6; ++i) reward.items.insert(reward.items.end(), things.begin(), things.end());
    screen.Show(RewardTips::PagesOf(reward, GameMode::gve).at(1));
}
void ShowFirstRewards(ResourcesTipUI& screen) {
    const S2C_UserReward reward{.first_wave_resource = gold, .first_wave_item = {{600800, 1}}};
    screen.Show(RewardTips::PagesOf(reward, GameMode::gve).at(0));
}
void ShowTwoKinds(ResourcesTipUI& screen) {
    const std::vector<ItemAnyInfo> one = RewardLists::GetAnyInfoList({}, things);
    screen.Show({.title = "贵族 1 级",
                 .note = "恭喜晋升！",
                 .rewards = one,
                 .extra_title = "每周福利",
                 .extra = one});
}

constexpr HallScreenRow screens[] = {
    HallScreen<ResourcesTipUI>("mainui/resources_tip", "resourcesTipUI"),
    HallScreen<BuyEnergyUI>("mainui/buy_energy", "buyEnergyUIRoot"),
    HallScreen<ShopBuyPopConfirm>("mainui/skin_buy_confirm1", "shopBuyPopConfirmUIRoot"),
};
template <bool is_energy>
void SellEnergy(BuyEnergyUI& screen) {
    screen.Open(is_energy, {});
}
void SellPacks(ShopBuyPopConfirm& screen) {
    GuildShop pack;
    pack.pack_name = "ITEM_NAME_100002";
    pack.pack_desc = "ITEM_DESC_100002";
    pack.icon = "item/100002";
    pack.item_rewards.Add() = {.id = 100002, .count = 10};
    pack.cost_rewards.Add() = {.id = 100003, .count = 4};
    screen.OpenYVKGuildShop(pack, 5, {});
}
constexpr TrialRow trials[] = {
    Trial<ShopBuyPopConfirm, SellPacks>("test/buy_packs"),
    Trial<BuyEnergyUI, SellEnergy<true>>("test/buy_energy"),
    Trial<BuyEnergyUI, SellEnergy<false>>("test/buy_stamina"),
    Trial<CurrencyItemSection>("test/shared/currency_item"),
    Trial<RewardIconsSection>("test/shared/reward_icons"),
    Trial<ResourcesTipUI, ShowRewards>("test/rewards"),
    Trial<ResourcesTipUI, ShowManyRewards>("test/rewards_many"),
    Trial<ResourcesTipUI, ShowFirstRewards>("test/rewards_first"),
    Trial<ResourcesTipUI, ShowTwoKinds>("test/rewards_two_kinds"),
};

void TakeRewardTips(const S2C_RewardTips& tips) {
    RewardTips::Instance().Take(tips);
}
// They don't wait for the hall.
void ShowNewThings(const std::vector<ItemAnyInfo>& things) {
    if (MainSceneCanvasUI::Instance()) RewardTips::Instance().Add(things);
}
void ShowEarned(const tolvi::Rows<ResourceCountVO>& resources, const tolvi::Rows<ItemRewardConfigVO>& items) {
    ResourcesTipUI::Open(RewardLists::GetAnyInfoList(resources, items));
}
void TellOfPurchase() {
    UIUtils::ShowTip("GVE_WARNING_02");
}
constexpr MessageHandler handlers[] = {
    On<S2C_MESSAGE_TYPE::RESOURCES_CHANGE, TakeRewardTips>(),
    On<S2C_MESSAGE_TYPE::BUY_ENERGY_HOT, TellOfPurchase>(),
};

constexpr StoreRow stores[] = {{.other_player = [] { RewardTips::Instance().Clear(); }}};
constexpr EventRow events[] = {
    When<EVENT_DEFINE::NEW_THINGS, ShowNewThings>(),
    When<EVENT_DEFINE::ACTIVITY_SHOW_REWARD_TIP, ShowEarned>(),
    When<EVENT_DEFINE::STORY_STAMINA_BOUGHT, TellOfPurchase>(),
};

}  // namespace

namespace features {
extern const Feature rewards{
    .screens = screens, .handlers = handlers, .trials = trials, .stores = stores, .events = events};
}

}  // namespace game
