#include <gmock/gmock.h>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/combat/unit_events.h"
#include "battle/players/hero_info_vo.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"
#include "engine/core/text.h"
#include "tests/battle/combat/hero_on_pad.h"
#include "tests/battle/sample_tables.h"
#include "tests/battle/test_tables.h"
#include "tests/battle/triggers/trigger_graphs.h"

namespace game {
namespace {

using engine::BigInt;
using engine::Fixed;
using engine::FixedVec3;
using ::testing::ElementsAre;

TEST(Hero, EntersStandsAndAttacks) {
    HeroOnPad battle(600100);
    EXPECT_THAT(battle.StatesIn(40), ElementsAre("10 INIT", "40 STAND"));
    const int32_t enemy = MakeNearEnemy(battle);
    EXPECT_THAT(battle.StatesIn(12), ElementsAre("50 STAND", "53 ATTACK"));
    EXPECT_EQ(battle.HealthOf(enemy), 100);
    battle.Play(1);  // the hit comes ten frames after the start
    EXPECT_EQ(battle.HealthOf(enemy), 50);
    // The next attack begins a second after the last.
    EXPECT_THAT(battle.StatesIn(36), ElementsAre("63 ATTACK", "74 STAND", "84 ATTACK"));
    EXPECT_EQ(battle.WithHero([](const BasicHero& hero) { return hero.attack_count; }), 2);
}

TEST(Hero, ShootsAtWhereTheEnemyWas) {
    HeroOnPad battle(600200);
    battle.Play(40);
    const int32_t enemy = MakeNearEnemy(battle);
    battle.Play(13);
    EXPECT_EQ(battle.HealthOf(enemy), 100);
    battle.Play(10);  // ten units a second
    EXPECT_EQ(battle.HealthOf(enemy), 100 - 34);
}

TEST(Hero, IsKeptFromActing) {
    struct {
        const tolvi::EventFamily<int32_t>& event;
        int32_t value;
        std::vector<std::string> states;
    } const cases[] = {
        {EVENT_DEFINE::ENEMY_DIZZY_HERO_CALL_BACK, 30, {"61 VERTIGO", "91 STAND", "92 ATTACK"}},
        {EVENT_DEFINE::EVENT_SILENCE_HERO_CALL_BACK, 30, {"61 ATTACK", "74 STAND", "84 ATTACK"}},
        // There is no such enemy any more.
        {EVENT_DEFINE::ENEMY_FREEZE_HERO_CALL_BACK, 9999, {"61 FREEZE", "63 STAND", "84 ATTACK"}},
    };
    for (const auto& one : cases) {
        HeroOnPad battle(600100);
        battle.Play(40);
        MakeNearEnemy(battle);
        battle.Play(10);
        battle.Tell(one.event, one.value);
        battle.Play(1);
        EXPECT_THAT(battle.StatesIn(33), ::testing::ElementsAreArray(one.states)) << one.event.name;
    }
}

TEST(Hero, IsSilentForNoTimeLessThanNone) {
    HeroOnPad battle(600100);
    battle.Play(40);
    battle.Tell(EVENT_DEFINE::EVENT_SILENCE_HERO_CALL_BACK, -1);
    battle.Play(1);
    EXPECT_EQ(battle.WithHero([](const BasicHero& hero) { return hero.silence_finish_time.Get(); }), 0);
}

class HeroTriggers : public TriggerGraphs {};

TEST_F(HeroTriggers, MayRemoveItInTheMiddleOfItsAttack) {
    LoadPipeline(
        R"("attack": {"HeroNormalAttackViewModel": {"out_point": "weaken"}}, "one": {"IntLiteralNode": 1},
                    "weaken": {"DoHeroReduceStarNode": {"in_hero_smid": "attack", "in_reduce_star": "one"}})");
    HeroOnPad battle(600100);
    battle.Do([&] {
        PlayerInGameManager::GetPlayer(1)->trigger_dispatch.AddTriggerRunTime(battle.smid, battle.smid, 1,
                                                                              battle.smid);
    });
    battle.Play(40);
    const int32_t enemy = MakeNearEnemy(battle);
    battle.Play(30);
    EXPECT_EQ(battle.HealthOf(enemy), 50);
    battle.Do([&] {
        EXPECT_EQ(BasicHeroManager::Instance().GetHero(battle.smid), nullptr);
        EXPECT_EQ(PlayerInGameManager::GetPlayer(1)->heroInBattleSMID.Count(), 0);
    });
}

TEST(Hero, JumpsWhateverHappens) {
    HeroOnPad battle(600100);
    battle.Play(40);
    battle.WithHero([](BasicHero& hero) { hero.SetState(BasicHero::HERO_STATE_JUMP, {1}); });
    battle.Play(1);
    battle.Tell(EVENT_DEFINE::ENEMY_DIZZY_HERO_CALL_BACK, 60);
    EXPECT_EQ(battle.WithHero([](const BasicHero& hero) { return hero.hero_pos->x; }), 5);
    EXPECT_THAT(battle.StatesIn(40), ElementsAre("51 JUMP", "81 STAND"));
    EXPECT_EQ(battle.WithHero([](const BasicHero& hero) { return hero.ditai_index.Get(); }), 1);
}

// What reaches it in the air has no state that would end with it.
TEST(Hero, IsFreeAgainAfterWhatCameWhileItJumped) {
    constexpr int32_t nobody = 9999;
    for (const auto& [event, value] : {std::pair(&EVENT_DEFINE::ENEMY_DIZZY_HERO_CALL_BACK, 60),
                                       std::pair(&EVENT_DEFINE::ENEMY_FREEZE_HERO_CALL_BACK, nobody)}) {
        HeroOnPad battle(600100);
        battle.Play(40);
        battle.WithHero([](BasicHero& hero) { hero.SetState(BasicHero::HERO_STATE_JUMP, {0}); });
        battle.Play(1);
        battle.Tell(*event, value);
        battle.Play(70);
        EXPECT_FALSE(battle.WithHero([](const BasicHero& hero) { return hero.IsStunned(); })) << event->name;
        MakeNearEnemy(battle);
        battle.Play(40);
        EXPECT_GT(battle.WithHero([](const BasicHero& hero) { return hero.attack_count; }), 0) << event->name;
    }
}

TEST(Hero, TakesTheFirstEnemyInRange) {
    HeroOnPad near(600100), far(600200);
    for (HeroOnPad* battle : {&near, &far}) {
        const int32_t first = MakeNearEnemy(*battle), second = MakeNearEnemy(*battle);
        battle->Play(3);
        battle->WithHero([&](const BasicHero& hero) {
            EXPECT_THAT(hero.attack_enemy_targets, ElementsAre(first, second));
            EXPECT_EQ(hero.firstAttackEnemyTarget(), first);
        });
        battle->Do([&] { ECSDataManager::Instance().soliderHpDataDict.TryGetRefValue(first)->hp = 0; });
        battle->Play(2);
        battle->WithHero([&](const BasicHero& hero) {
            EXPECT_THAT(hero.attack_enemy_targets, ElementsAre(second));
            EXPECT_THAT(hero.skill_enemy_targets, ElementsAre(second));
        });
    }
}

TEST(Hero, KeepsMpWithinItsLimit) {
    HeroOnPad battle(600100);
    battle.WithHero([](BasicHero& hero) {
        hero.SetCurrentMp(120);
        EXPECT_EQ(hero.current_mp(), 100);
        hero.SetCurrentMp(-5);
        EXPECT_EQ(hero.current_mp(), 0);
        hero.SetStar(7);
        EXPECT_EQ(hero.star, 4);
        EXPECT_EQ(hero.current_mp(), 100);
        hero.SetCurrentMp(10);
    });
    battle.Play(60);  // energy comes back, and all of it when the hero has entered
    EXPECT_EQ(battle.WithHero([](const BasicHero& hero) { return hero.current_mp(); }), 100);
}

// Mp comes back only by a buff, rage goes, energy comes.
TEST(Hero, HasMpRageOrEnergy) {
    struct {
        int32_t mp_type, frames, left;  // of 50
    } const cases[] = {{0, 60, 59}, {1, 299, 45}, {1, 300, 40}, {2, 60, 60}, {3, 300, 50}};
    for (const auto& one : cases) {
        const TestTable<HeroConfigManager, HeroConfigVO> heroes(
            "hero_config", engine::Concat(R"({"hero": {"600100": {"mp_type": )", one.mp_type, R"(}},
            "skin_list": [{"skin_id": 600100, "hero_config_id": 600100, "hero_original_id": 600100, "skill_id": "empty"}]})"));
        HeroOnPad battle(600100);
        battle.Do([&] {
            BuffManagerV2::Instance().AddBuff(
                {.source = 1, .target = 1, .type = TriggerBuffType::add_mp_recovery, .BuffValue = 500});
        });
        battle.Play(50);
        battle.WithHero([](BasicHero& hero) {
            hero.SetCurrentMp(49);
            hero.SetCurrentMp(50);  // more rage: it stays for a while
        });
        battle.Play(one.frames);
        EXPECT_EQ(battle.WithHero([](const BasicHero& hero) { return hero.current_mp().ToInt(); }), one.left)
            << &one - cases;
    }
}

// What players have grown, by star.
TEST(HeroInfoVO, GrowsWithLevelAndQuality) {
    LoadSampleTables();
    const TestTable<CardConfigManager, CardConfigVO> cards("card_config",
                                                           R"({"hero_level_property": {"600100": {
        "strength": [100, 200, 300, 400, 500],
        "property": [{"strength": 0.5}, {"strength": 1}], "level_property": [{}, {"strength": 0.25}]}}})");
    const TestTable<SystemConfigManager, SystemConfigVO> settings("system_config", R"({"system": [
        {"index": 10065, "intvalue": 40}, {"index": 10219}, {"index": 10164}, {"index": 10165}]})");
    const HeroInfoVO hero(600100, 1, 1);
    EXPECT_EQ(hero.StatsIn(GameMode::tower).strength[1], 500);
    EXPECT_EQ(hero.StatsIn(GameMode::pvp_train).strength[1], 300 + 40);
    EXPECT_EQ(HeroInfoVO(600100, 99, 99).stats.strength[4], 1250);
    EXPECT_EQ(HeroInfoVO(4711, 0, 0).stats.strength[0], 0);
}

}  // namespace
}  // namespace game
