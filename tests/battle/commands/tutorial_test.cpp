#include "battle/commands/tutorial.h"

#include <gtest/gtest.h>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/commands/equipment/equipment_drops.h"
#include "battle/commands/heroes/hero_shop.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

const PlayerInGameVO& Player(int32_t session_id = 1) {
    return *PlayerInGameManager::GetPlayer(session_id);
}

TEST(Tutorial, GivesWhatItsStepsSay) {
    const PrologueTables tables{};
    TestBattle battle({.mode = GameMode::single_prologue, .players = 2, .spawns = {}});
    battle.Play(1);
    battle.Do([] {
        using namespace InGameShopManager;
        EXPECT_EQ(TutorialSetGold(1, 300), Refusal::none);
        EXPECT_EQ(TutorialSetSoul(1, 20), Refusal::none);
        EXPECT_EQ(Player().gold(), 300);
        EXPECT_EQ(Player().soul(), 20);
        EXPECT_EQ(TutorialSetPopulation(1, 999), Refusal::no_such_thing);
        EXPECT_EQ(TutorialSetPopulation(1, 0), Refusal::none);

        EXPECT_EQ(TutorialMakeHeroShop(1, 2, {600100}), Refusal::not_yours);
        EXPECT_EQ(TutorialMakeHeroShop(1, 1, {600100, 7}), Refusal::no_such_thing);
        EXPECT_EQ(TutorialMakeHeroShop(1, 1, {600100, 600200}), Refusal::none);
        EXPECT_EQ(Player().hero_shop[1].hero_skin_id, 600200);

        EXPECT_EQ(GuideReceiveTaskHero(1, 0), Refusal::not_on_offer);
        EXPECT_EQ(GuideMakeTaskHero(1, 600200), Refusal::none);
        EXPECT_EQ(GuideReceiveTaskHero(1, 0), Refusal::none);
        EXPECT_EQ(Player().hero_backpack[0], 600200);

        EXPECT_EQ(GuideMakeHero(1, 600100, 2, {0}), Refusal::none);
        EXPECT_EQ(GuideMakeHero(1, 600200, 0, {0}), Refusal::pad_taken);
        EXPECT_EQ(GuideMakeHero(1, 600200, 0, {0, 99}), Refusal::no_such_thing);
        EXPECT_EQ(GuideMakeHero(1, 600200, 0, {0, 1}), Refusal::none);
        ASSERT_EQ(Player().heroInBattleSMID.Count(), 2);
        EXPECT_EQ(BasicHeroManager::Instance().GetHero(Player().heroInBattleSMID[0])->star, 2);
    });
}

TEST(Tutorial, DecidesWhatTheShopAndBossesGive) {
    BattleTutorialManager& tutorial = BattleTutorialManager::Instance();
    const PrologueTables tables{};
    TestBattle battle({.mode = GameMode::single_prologue, .spawns = {}});
    battle.Play(1);
    tutorial.isRuning = true;
    tutorial.enemy_equip.Set({1});
    battle.Do([] {
        using namespace InGameShopManager;
        EXPECT_EQ(RefreshHeroShop(1, false, true), Refusal::none);
        EXPECT_TRUE(Player().hero_shop[0].IsEmpty());
        DropEquipsByBoss(1, {}, {});
    });
    battle.Play(100);  // it falls
    battle.Do([] {
        const auto offer = Player().equipment_key.GetReadOnlyArray();
        ASSERT_GT(offer.Count(), 0);
        EXPECT_EQ((*Player().equipment_dict.TryGetRefValue(offer[0]))->equipment_config_id, 1);
    });
    EXPECT_TRUE(tutorial.enemy_equip.Get()->empty());
    tutorial.isRuning = false;
}

}  // namespace
}  // namespace game
