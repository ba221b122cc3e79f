#include "battle/commands/sharing.h"

#include <gmock/gmock.h>

#include "battle/commands/equipment/equipment.h"
#include "config/managers/lobby/system_config_manager.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::Each;
using ::testing::ElementsAre;

class Sharing : public ::testing::Test {
  protected:
    static constexpr int32_t none = PlayerInGameVO::empty_place;

    std::vector<int32_t> Bench(int32_t session_id) const {
        const auto bench = battle.Player(session_id).hero_backpack.GetReadOnlyArray();
        return {bench.begin(), bench.begin() + 2};
    }

    const PrologueTables tables{};
    const TestTable<SystemConfigManager, SystemConfigVO> settings{
        "system_config",
        R"({"system": [{"index": 10058, "intvalue": 20}, {"index": 10164}, {"index": 10165}, {"index": 10219}]})"};
    const PrologueBattle battle{{.players = 2}};
    PlayerInGameVO& seller = battle.Player(1);
    PlayerInGameVO& buyer = battle.Player(2);
};

// The seller gets a fifth of the price, which is 30.
TEST_F(Sharing, AHeroOfTheShopIsSoldToAMate) {
    battle.Do([&] {
        seller.hero_shop.Clear();
        for (const int32_t hero : {600100, 600200, 600300}) seller.hero_shop.Add({.hero_skin_id = hero});
        EXPECT_EQ(Shop::ShopShareHero(1, 600200), Refusal::none);
        EXPECT_EQ(seller.shop_share_index, 1);
        EXPECT_EQ(Shop::ShopShareHero(1, 600400), Refusal::not_on_offer);

        EXPECT_EQ(Shop::BuyShareHero(2, 1, 0, 600200), Refusal::not_on_offer);
        EXPECT_EQ(Shop::BuyShareHero(2, 1, 3, 600200), Refusal::no_such_thing);
        EXPECT_EQ(Shop::BuyShareHero(2, 1, 2, 600300), Refusal::not_earned);
        buyer.SetGold(35);
        EXPECT_EQ(Shop::BuyShareHero(2, 1, 1, 600200), Refusal::no_gold);
        buyer.SetGold(36);
        EXPECT_EQ(Shop::BuyShareHero(2, 1, 1, 600200), Refusal::none);
        EXPECT_EQ(buyer.gold(), 0);
        EXPECT_EQ(seller.gold(), 106);
        EXPECT_EQ(seller.shop_share_index, -1);
        EXPECT_THAT(seller.hero_shop.GetReadOnlyArray(), Each(HeroShopVO()));
        EXPECT_EQ(Shop::BuyShareHero(2, 1, 1, 600200), Refusal::not_on_offer);
    });
    EXPECT_THAT(Bench(2), ElementsAre(600200, none));
}

TEST_F(Sharing, HeroesOfTheBenchAreLeftToAMate) {
    battle.Do([&] {
        for (int32_t i = 0; i < 5; ++i) {
            seller.hero_backpack.Set(0, 600100);
            EXPECT_EQ(Shop::ShareBackPackHero(1, 0), i < 4 ? Refusal::none : Refusal::shares_full);
        }
        EXPECT_EQ(Shop::ShareBackPackHero(1, 1), Refusal::no_such_thing);
        const int32_t share = PlayerInGameManager::Instance()->share_hero_list[0].share_herosmid;
        EXPECT_EQ(Shop::ReceiveShareHero(2, share), Refusal::none);
        EXPECT_EQ(Shop::ReceiveShareHero(2, share), Refusal::not_on_offer);
    });
    EXPECT_THAT(Bench(2), ElementsAre(600100, none));
}

TEST_F(Sharing, ATeamSharesFourItems) {
    battle.Do([&] {
        for (int32_t i = 0; i < 6; ++i) seller.equipment_backpack.Add(Shop::CreatEqipment(1));
        const auto items = seller.equipment_backpack.GetReadOnlyArray();
        // What isn't there takes a place.
        EXPECT_EQ(
            Shop::ShareEquipment(1, {items[0]->smid, 0, items[1]->smid, items[2]->smid, items[3]->smid}),
            Refusal::none);
        EXPECT_EQ(seller.equipment_backpack.Count(), 3);
        EXPECT_EQ(Shop::ShareEquipment(1, {items[3]->smid, items[4]->smid}), Refusal::none);
        EXPECT_EQ(seller.equipment_backpack.Count(), 2);
        EXPECT_EQ(Shop::ShareEquipment(1, {items[4]->smid}), Refusal::shares_full);

        EXPECT_EQ(Shop::ReceiveShareEquipment(2, items[1]->smid), Refusal::none);
        EXPECT_EQ(Shop::ReceiveShareEquipment(2, items[1]->smid), Refusal::not_on_offer);
        EXPECT_EQ(buyer.equipment_backpack[0], items[1]);
    });
}

}  // namespace
}  // namespace game
