#include "battle/commands/heroes/hero_shop.h"

#include <gmock/gmock.h>

#include "battle/commands/equipment/equipment.h"
#include "battle/commands/heroes/bench_heroes.h"
#include "battle/commands/heroes/hero_field.h"
#include "config/constants/shared_events.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

using ::testing::Each;
using ::testing::ElementsAre;
using ::testing::HasSubstr;
using ::testing::Not;
using ::testing::StartsWith;

class HeroShopCommands : public ::testing::Test {
  protected:
    static std::vector<int32_t> Offers(const PlayerInGameVO& player) {
        std::vector<int32_t> skins;
        for (const HeroShopVO& place : player.hero_shop.GetReadOnlyArray())
            skins.push_back(place.hero_skin_id);
        return skins;
    }
    static engine::Shared<BasicHero> HeroAt(int32_t pad) {
        return BasicHeroManager::Instance().GetHero(
            PlayerInGameManager::Instance()->GetHeroInBattleSMID(pad));
    }

    const PrologueTables tables{};
};

TEST_F(HeroShopCommands, BringHeroesToTheBenchAndTheField) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Do([&] {
        // Only purple heroes are likely, and there is one of them.
        EXPECT_EQ(Shop::RefreshHeroShop(1, true, false), Refusal::none);
        EXPECT_THAT(Offers(player), ElementsAre(600200, -1, -1, -1));
        EXPECT_EQ(player.gold(), 80);
        EXPECT_EQ(Shop::BuyHero(1, 600100), Refusal::not_on_offer);
        EXPECT_EQ(Shop::BuyHero(1, 600200), Refusal::none);
        EXPECT_THAT(Offers(player), Each(-1));
        EXPECT_EQ(player.gold(), 50);

        EXPECT_EQ(Shop::GoBattleFromBackPack(1, 1, 0), Refusal::no_such_thing);  // nobody there
        EXPECT_EQ(Shop::GoBattleFromBackPack(1, 0, 0), Refusal::none);
        EXPECT_EQ(player.population, 2);
        EXPECT_EQ(HeroAt(0)->star, 0);

        // Each copy is worth two stars here, and half as much when sold.
        EXPECT_EQ(Shop::PutHeroCardInHandByColor(1, 4), 0);  // there is no such colour
        EXPECT_EQ(Shop::PutHeroCardInHand(1, 600100), 1);
        EXPECT_EQ(Shop::PutHeroCardInHand(1, 600200), 1);
        EXPECT_EQ(Shop::LevelUpInBattleAndBackPack(1, 0, 0), Refusal::not_alike);
        EXPECT_EQ(Shop::LevelUpInBattleAndBackPack(1, 1, 0), Refusal::none);
        EXPECT_EQ(HeroAt(0)->star, 2);
        EXPECT_EQ(Shop::SellHeroFromBackPack(1, 0), Refusal::none);
        EXPECT_EQ(player.gold(), 60);
        EXPECT_EQ(Shop::SellHeroFromBattle(1, HeroAt(0)->SMID()), Refusal::none);
        EXPECT_EQ(player.gold(), 80);
        EXPECT_EQ(player.population, 5);
    });
}

TEST_F(HeroShopCommands, TellWhoWasBoughtWithoutMarksOfAColourThatHeLacks) {
    PrologueBattle battle;
    std::vector<std::string> told;
    battle.Do([&] {
        EVENT_DEFINE::TIPS.Listen(
            engine::Callback<void(std::string)>([&](std::string text) { told.push_back(std::move(text)); }));
        for (const int32_t skin_id : {600200, 600300}) {
            battle.Player().hero_shop.Set(0, {.hero_skin_id = skin_id});
            EXPECT_EQ(Shop::BuyHero(1, skin_id), Refusal::none);
        }
    });
    battle.Play(1);
    EXPECT_THAT(told, ElementsAre(StartsWith("<color=#ff57ff>"), Not(HasSubstr("<color"))));
}

TEST_F(HeroShopCommands, AreFreeWhenTheBattleSaysSoAndNotTheSender) {
    PrologueBattle battle;
    battle.Script("1 1 0 0 1");
    battle.Play(1);
    EXPECT_EQ(battle.Player().gold(), 80);
    battle.Player().refresh_shop_is_free = true;
    battle.Script("2 1 0 0 0");
    battle.Play(1);
    EXPECT_EQ(battle.Player().gold(), 80);
}

TEST_F(HeroShopCommands, MergeHeroesOnTheField) {
    PrologueBattle battle({.players = 2});
    PlayerInGameVO& player = battle.Player();
    battle.Do([&] {
        player.population = 9;
        const int32_t kept = Shop::DoMakeHero(1, 600200, 1, 0, 0, 0);
        const int32_t consumed = Shop::DoMakeHero(1, 600200, 1, 0, 0, 1);
        const auto dress = [&](int32_t hero, int32_t config_id) {
            const Equipment item = Shop::CreatEqipment(config_id);
            player.equipment_backpack.Add(item);
            ASSERT_EQ(Shop::LoadEquipment(1, hero, item->smid, -1), Refusal::none);
        };
        dress(kept, 1);
        dress(consumed, 11);  // better, and of the same kind
        EXPECT_EQ(Shop::LevelUpBattleAndBattle(1, kept, kept), Refusal::not_alike);
        EXPECT_EQ(Shop::LevelUpBattleAndBattle(2, kept, consumed), Refusal::not_yours);
        EXPECT_EQ(Shop::LevelUpBattleAndBattle(1, kept, consumed), Refusal::none);
        EXPECT_EQ(HeroAt(0)->star, 3);
        EXPECT_EQ(HeroAt(1), nullptr);
        EXPECT_EQ(player.population, 6);
        EXPECT_THAT(battle.ItemsOf(HeroAt(0)->equipment_backpack), ElementsAre(11));
        EXPECT_THAT(battle.ItemsOf(player.equipment_backpack), ElementsAre(1));
    });
}

// An order to jump is good as long as the hero is there.
TEST_F(HeroShopCommands, JumpsEndOnTheOtherPad) {
    const TestTable<PrologueBattleConfigManager, PrologueBattleConfigVO> free_moves{"prologue_battle_config",
                                                                                    R"({"level_info": {"1": {
            "map_key": "m1", "spawns_path": "t1", "population_shop": [{"population_up": 9}]}}})"};
    PrologueBattle battle({.players = 2});
    const int32_t hero = battle.Do([] { return Shop::DoMakeHero(1, 600100, 2, 0, 0, 0); });
    battle.Do([&] {
        EXPECT_EQ(Shop::ChangeHeroPositionInBattle(1, hero, 1), Refusal::not_allowed_in_level);
        PlayerInGameManager::GetPlayer(1)->game_mode = GameMode::train;
        EXPECT_EQ(Shop::ChangeHeroPositionInBattle(2, hero, 1), Refusal::not_yours);
        EXPECT_EQ(Shop::ChangeHeroPositionInBattle(1, hero, 999), Refusal::no_such_thing);
        EXPECT_EQ(Shop::ChangeHeroPositionInBattle(1, hero, 1), Refusal::none);
        EXPECT_FALSE(PlayerInGameManager::Instance()->ThisDitaiCanPut(1));
    });
    battle.Play(30);
    battle.Do([&] {
        EXPECT_EQ(HeroAt(0), nullptr);
        ASSERT_NE(HeroAt(1), nullptr);
        EXPECT_EQ(HeroAt(1)->star, 2);
        const int32_t landed = HeroAt(1)->SMID();
        EXPECT_EQ(Shop::ChangeHeroPositionInBattle(1, landed, 0), Refusal::none);
        Shop::DeleteHero(1, landed);
    });
    battle.Play(31);
    battle.Do([&] {
        EXPECT_EQ(HeroAt(0), nullptr);
        EXPECT_TRUE(PlayerInGameManager::Instance()->ThisDitaiCanPut(0));
    });
}

TEST_F(HeroShopCommands, RedHeroesComeWhenTheirTaskIsDone) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    const auto red_cards = [&] {
        return battle.Do([&] { return player.GetCardPool(ModeFamily::prologue)[3]; });
    };
    battle.Play(1);
    EXPECT_THAT(red_cards(), ElementsAre());
    battle.Do([&] { player.AddPopExp(6); });  // the task: a higher population level
    battle.Play(1);
    EXPECT_THAT(red_cards(), ElementsAre(600300));
    // The next heroes are sure to have the red one among them.
    battle.Do([&] {
        player.enable_red_card_reserve_refresh = true;
        EXPECT_EQ(Shop::RefreshHeroShop(1, false, false), Refusal::none);
        EXPECT_FALSE(player.GetHeroShopVO(600300).IsEmpty());
        EXPECT_EQ(player.red_card_reserve_pool.Count(), 0);
    });
}

TEST_F(HeroShopCommands, WishesAreFive) {
    PrologueBattle battle;
    PlayerInGameVO& player = battle.Player();
    battle.Do([&] {
        EXPECT_EQ(Shop::UpdateNeedHero(1, 4711), Refusal::no_such_thing);
        EXPECT_EQ(Shop::UpdateNeedHero(1, 600100), Refusal::none);
        EXPECT_TRUE(player.IsNeedHero(600100));
        EXPECT_EQ(Shop::UpdateNeedHero(1, 600100), Refusal::none);
        EXPECT_FALSE(player.IsNeedHero(600100));
        player.need_heros.Set({1, 2, 3, 4, 5});
        EXPECT_EQ(Shop::UpdateNeedHero(1, 600100), Refusal::none);
        EXPECT_FALSE(player.IsNeedHero(600100));
    });
}

}  // namespace
}  // namespace game
