#include <gmock/gmock.h>

#include "base/fake_random.h"
#include "battle/combat/skills/skill_in_game_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "config/managers/heroes/skill_config_manager.h"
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

using TestSkills = TestTable<SkillConfigManager, SkillConfigVO>;

int32_t Draws() {
    return tolvi::FakeRandom::index();
}

TEST(Skill, IsCastHitsAndLetsItsHeroAttackAgain) {
    HeroOnPad battle(600100, HeroOnPad::ByItself);
    battle.Play(40);
    const int32_t enemy = MakeNearEnemy(battle);
    EXPECT_THAT(battle.StatesIn(6), ElementsAre("50 STAND", "53 SKILL"));
    EXPECT_EQ(battle.HealthOf(enemy), 100);
    battle.Play(1);  // the hero has decided in frame 52, and hits five frames later
    EXPECT_EQ(battle.HealthOf(enemy), 50);
    EXPECT_LT(battle.WithHero([](const BasicHero& hero) { return hero.current_mp(); }), 60);
    EXPECT_THAT(battle.StatesIn(20), ElementsAre("57 SKILL", "73 STAND", "74 ATTACK"));
}

// A skill that hits whoever is in its area in one frame.
class SkillHits : public testing::Test {
  protected:
    SkillHits() { LoadSampleTables(); }

    // Who is hurt by a cast at (5, 0) with an enemy on each place, by its number.
    static std::vector<int> HurtBy(std::string_view area, int32_t hit_frame,
                                   const std::vector<FixedVec3>& places) {
        const TestSkills skills(
            "skill_config",
            engine::Concat(
                R"({"skill_map": {"test": {"timeline": [{"events": [
            {"from": 0, "to": 9, "select_range": {"range_id": 1, )",
                area, R"(}},
            {"from": )",
                hit_frame,
                R"(, "to": 9, "make_damage": {"select_range_id": 1, "skill_damage_id": 9001}}]}]}}})"));
        HeroOnPad battle(600200);
        battle.Play(40);
        std::vector<int32_t> enemies;
        for (const FixedVec3 place : places) {
            enemies.push_back(battle.MakeEnemy("e1"));
            battle.Do([&] {
                ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(enemies.back())->Position =
                    place;
                // It stays there.
                GVESoldierSystem::Instance().soldier_data_list.TryGetRefValue(enemies.back())->is_can_move =
                    false;
            });
        }
        battle.Play(1);
        battle.WithHero([](BasicHero& hero) {
            hero.is_ready_to_kill_angel_and_demons = true;  // it attacks nobody
            SkillInGameManager::Instance().HandSpellSkill(hero, "test", 1, {5, 0, 1});
        });
        battle.Play(9);
        std::vector<int> hurt;
        for (size_t i = 0; i < enemies.size(); ++i) {
            if (battle.HealthOf(enemies[i]) < 100) hurt.push_back(static_cast<int>(i));
        }
        return hurt;
    }
};

TEST_F(SkillHits, FindWhomTheyAreFor) {
    const Fixed near = Fixed::Of("0.8");
    // The hero stands at (3, 1).
    const std::vector<FixedVec3> places = {{3, 0, 1}, {5, 0, 1}, {8, 0, 1}, {3, 0, 4}, {5 + near, 0, 1}};
    struct {
        const char* area;
        std::vector<int> hurt;
    } const cases[] = {
        {R"("range_type": 0, "args": [1])", {0}},
        {R"("range_type": 0, "args": [1], "fellow_target": true)", {1, 4}},
        {R"("range_type": 0, "args": [1], "offset_z": 3)", {3}},
        {R"("range_type": 1, "args": [60, 3])", {0, 1, 4}},
        {R"("range_type": 2, "args": [8, 2])", {0, 1, 2, 4}},
        {R"("range_type": 7, "args": [9])", {}},
    };
    for (const auto& one : cases) EXPECT_EQ(HurtBy(one.area, 5, places), one.hurt) << one.area;
}

// Cast between two ticks, it begins with frame 1.
TEST_F(SkillHits, FindNobodyInTheFirstTwoFrames) {
    for (const auto& [frame, hurt] : {std::pair(1, 0u), std::pair(2, 0u), std::pair(3, 1u)}) {
        EXPECT_EQ(HurtBy(R"("range_type": 0, "args": [9])", frame, {{3, 0, 1}}).size(), hurt) << frame;
    }
}

TEST(Skill, TimelinesDependOnTheHero) {
    LoadSampleTables();
    struct {
        const char* filter;
        bool plays;
        int draws;
    } const cases[] = {
        {R"("has_filter": false, "filter_list": [{"check_state_and_logic": 256, "check_value": 9}])", true,
         0},
        {R"("has_filter": true, "filter_list": [])", true, 1},
        // Its star is 0, and it wears nothing.
        {R"("has_filter": true, "filter_list": [{"check_state_and_logic": 256, "check_value": 0}])", true, 1},
        {R"("has_filter": true, "filter_list": [{"check_state_and_logic": 258, "check_value": 0}])", false,
         1},
        {R"("has_filter": true, "filter_list": [{"check_state_and_logic": 262, "check_value": 0}])", false,
         1},
        {R"("has_filter": true, "filter_list": [{"check_state_and_logic": 0, "check_value": 5}])", false, 1},
        {R"("has_filter": true, "filter_list": [{"check_state_and_logic": 1, "check_value": 5},
                                                {"check_state_and_logic": 513, "check_value": 0},
                                                {"check_state_and_logic": 768, "check_value": 100}])",
         true, 1},
        {R"("has_filter": true, "filter_list": [{"check_state_and_logic": 768, "check_value": 0}])", false,
         1},
        {R"("has_filter": true, "filter_list": [{"check_state_and_logic": 1280, "check_value": 0}])", false,
         1},
    };
    for (const auto& one : cases) {
        const TestSkills skills("skill_config",
                                engine::Concat(R"({"skill_map": {"test": {"timeline": [{)", one.filter,
                                               R"(, "events": [{"from": 0, "to": 1,
            "do_action": {"action_type": 0, "action_args": [-1]}}]}]}}})"));
        HeroOnPad battle(600100);
        battle.WithHero([&](BasicHero& hero) {
            hero.last_skill_index_time = 5;
            const int32_t draws = Draws();
            SkillInGameManager::Instance().HandSpellSkill(hero, "test", 1, {});
            EXPECT_EQ(Draws() - draws, one.draws) << one.filter;
        });
        battle.Play(1);
        const int32_t last =
            battle.WithHero([](const BasicHero& hero) { return hero.last_skill_index_time.Get(); });
        EXPECT_EQ(last == -1, one.plays) << one.filter;
    }
}

TEST(Skill, IsAlsoKnownByItsNumber) {
    LoadSampleTables();
    const TestSkills skills("skill_config", R"({"skill_map": {"test": {"int_id": 17, "timeline": [{"events": [
        {"from": 0, "to": 1, "do_action": {"action_type": 0, "action_args": [-1]}}]}]}}})");
    HeroOnPad battle(600200);
    battle.Play(40);
    const int32_t enemy = MakeNearEnemy(battle);
    battle.WithHero([&](BasicHero& hero) {
        EXPECT_FALSE(SkillInGameManager::Instance().SpellSkillByIntID(hero, 18, enemy));
        EXPECT_TRUE(SkillInGameManager::Instance().SpellSkillByIntID(hero, 17, enemy));
        SkillInGameManager::Instance().SpellPlayerSKill(1, {}, "test");
    });
    battle.Play(2);
    EXPECT_EQ(battle.WithHero([](const BasicHero& hero) { return hero.last_skill_index_time.Get(); }), -1);
}

class SkillOfAHeroWhoGoes : public TriggerGraphs {};

// What a hit does may remove the hero who casts: the rest of the cast does nothing.
TEST_F(SkillOfAHeroWhoGoes, EndsWithTheHero) {
    const engine::LogCapture log;
    LoadTriggers(R"({"skill_actions": {"9111": {"nodes": {
        "cast": {"SkillEditorViewModel": {"out_point": "hit"}},
        "damage": {"LongLiteralNode": 7},
        "kind": {"IntLiteralNode": 655361},
        "hit": {"MakeDamageNode": {"in_attacker": "cast", "in_target": "cast.1", "in_damage_value": "damage",
                                   "in_attack_type": "kind", "out_point": "go"}},
        "star": {"IntLiteralNode": 1},
        "go": {"DoHeroReduceStarNode": {"in_hero_smid": "cast", "in_reduce_star": "star"}}}}}})");
    HeroOnPad battle(600100, HeroOnPad::ByItself);
    battle.Play(40);
    const int32_t first = MakeNearEnemy(battle), second = MakeNearEnemy(battle);
    battle.Play(12);
    EXPECT_EQ(battle.HealthOf(first), 93);
    EXPECT_EQ(battle.HealthOf(second), 100);
    EXPECT_FALSE(battle.Do([&] { return BasicHeroManager::Instance().GetHero(battle.smid); }));
    battle.Play(30);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
}

}  // namespace
}  // namespace game
