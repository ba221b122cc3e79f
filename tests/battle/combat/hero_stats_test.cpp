#include <gtest/gtest.h>

#include "battle/combat/attack/attack_commond_utils.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"
#include "tests/battle/combat/hero_on_pad.h"
#include "tests/battle/test_tables.h"

namespace game {
namespace {

using engine::Fixed;
using Buff = TriggerBuffType;
using Utils = AttackCommondUtils;

// A hero whose numbers all have fractions, so that each step has to round as it should.
class HeroNumbers : public ::testing::Test {
  protected:
    const TestTable<CardConfigManager, CardConfigVO> cards{"card_config",
                                                           R"({"hero_level_property": {"600100": {
        "base_damage": [41, 41, 41, 41, 41], "strength": [101, 101, 101, 101, 101],
        "agility": [83, 83, 83, 83, 83], "intelligence": [47, 47, 47, 47, 47], "mp": [100, 100, 100, 100, 100],
        "attack_speed": [1.37, 1.37, 1.37, 1.37, 0], "critical_hit_rate": [0.123],
        "critical_hit_damage": [0.77], "skill_critical_hit_rate": [0.5], "skill_critical_hit": [0.25],
        "property": [{"base_damage": 0.31, "strength": 0.07, "agility": 0.11, "intelligence": 0.13,
                      "cd": 91, "bullet_id": "empty"}],
        "level_property": [{"base_damage": 0.29, "strength": 0.03, "agility": 0.03, "intelligence": 0.03}]}}})"};
    const TestTable<SystemConfigManager, SystemConfigVO> settings{"system_config", R"({"system": [
        {"index": 10100, "intvalue": 3}, {"index": 10219}, {"index": 10164}, {"index": 10165}]})"};
    const TestTable<HeroConfigManager, HeroConfigVO> heroes{"hero_config", R"({
        "hero": {"600100": {"index": 1, "population": 1, "attack_range": 3, "summon_limit": 7}},
        "skin_list": [{"skin_id": 600100, "hero_config_id": 600100, "hero_original_id": 600100,
                       "skill_id": "empty"}]})"};
    HeroOnPad battle{600100};

    // Of the hero or, with 1, of its player. It counts once every number was worked out again.
    void Give(Buff type, std::string_view value, int32_t target) {
        Fixed parsed;
        ASSERT_TRUE(Fixed::Parse(value, parsed));
        battle.Do([&] {
            BuffManagerV2::Instance().AddBuff(
                {.source = target, .target = target, .type = type, .BuffValue = parsed});
        });
    }
};

TEST_F(HeroNumbers, AreTheSameToTheLastDigit) {
    const int32_t hero_smid = battle.smid;
    Give(Buff::add_strength, "7.3", hero_smid);
    Give(Buff::add_strength, "2.9", 1);
    Give(Buff::add_strength_percent, "12.5", hero_smid);
    Give(Buff::add_attack, "5.9", hero_smid);
    Give(Buff::add_short_range_attack_per, "17.7", hero_smid);
    Give(Buff::add_long_range_attack_per, "500", hero_smid);
    Give(Buff::add_attack_speed, "35", hero_smid);
    Give(Buff::add_skill_cd_reduction, "33", 1);
    Give(Buff::cd_add_speed, "10", hero_smid);
    Give(Buff::add_normal_attack_percentage, "3.3", hero_smid);
    Give(Buff::add_physic_percentage, "8.9", hero_smid);
    Give(Buff::add_magic_damage_percentage, "500", hero_smid);
    Give(Buff::add_normal_attack_critical_hit_damage_percentage, "4.4", hero_smid);
    Give(Buff::add_physic_critical_hit_damage_percentage, "6.5", hero_smid);
    Give(Buff::add_normal_attack_critical_rate, "2.2", hero_smid);
    Give(Buff::add_physic_critical_hit_rate, "1.9", hero_smid);
    Give(Buff::add_summon_limit_percentage, "50", hero_smid);
    Give(Buff::add_summon_limit, "2.9", hero_smid);
    battle.WithHero([](BasicHero& hero) { hero.equipment_strength = 11; });
    battle.Play(12);
    battle.WithHero([](const BasicHero& hero) {
        constexpr int32_t normal = Utils::ACTION_TYPE::NORMAL | Utils::TYPE::PHYSIC;
        EXPECT_EQ(hero.strength->ToInt(), 149);
        EXPECT_EQ(hero.attack, 521);
        EXPECT_EQ(hero.basic_attack(), 609);
        EXPECT_EQ(hero.GetNormalAttackDamage(false), 682);
        EXPECT_EQ(hero.GetNormalAttackDamage(true), 1275);
        EXPECT_EQ((hero.GetCriticalRate(normal) * 100).ToInt(), 16);
        EXPECT_EQ(hero.attack_speed, 32);
        EXPECT_EQ(hero.skill_speed, 58);
        EXPECT_EQ(hero.GetSummonLimit(), 12);
        EXPECT_EQ(hero.GetPower(), 99);
    });
}

TEST_F(HeroNumbers, HaveBounds) {
    Give(Buff::add_attack_speed, "1000", 1);
    Give(Buff::add_skill_cd_reduction, "90", 1);
    Give(Buff::add_normal_attack_percentage, "50", 1);
    battle.Play(12);
    battle.WithHero([](BasicHero& hero) {
        EXPECT_EQ(hero.attack_speed, 6);
        EXPECT_EQ(hero.skill_speed, 45);  // by half at most
        // Only what is physical or magic is strengthened.
        EXPECT_EQ(hero.GetDamagePercentage(Utils::ACTION_TYPE::NORMAL | Utils::TYPE::SUMMON), 1);
        EXPECT_EQ(hero.GetCriticalRate(Utils::ACTION_TYPE::NORMAL | Utils::TYPE::OTHER), 0);
        EXPECT_EQ(hero.GetCriticalDamagePercentage(Utils::TYPE::SUMMON), Fixed::Of("1.5"));
        hero.SetStar(4);
    });
    battle.Play(6);
    EXPECT_EQ(battle.WithHero([](const BasicHero& hero) { return hero.attack_speed.Get(); }), -1);
}

}  // namespace
}  // namespace game
