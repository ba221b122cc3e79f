// For --screen: what players are given, and what they can buy when something is missing.
#include "app/feature.h"
#include "config/records/guild.h"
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
// As many rewards as a battle can bring.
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

}  // namespace

namespace features {
extern const Feature rewards_trials{.trials = trials};
}

}  // namespace game
