#include <gmock/gmock.h>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "tests/battle/level_trial.h"

namespace game {
namespace {

using Buff = TriggerBuffType;

// What a player has of the abyss, twice a second for the first minutes. He spends his souls at once.
std::vector<int64_t> Course(const std::vector<int32_t>& talents) {
    constexpr size_t numbers = 6, most = 2 * 270 * numbers;
    std::vector<int64_t> course;
    LevelTrial level{.mode = GameMode::endless,
                     .heroes = {603800, 603900, 604400, 604600, 602600, 602700, 603000, 603100, 601900},
                     .pads = {1, 2, 0, 3, 5, 8, 4, 6, 7, 9, 10, 11},
                     .talents = talents};
    level.watch = [&] {
        PlayerInGameVO& me = *PlayerInGameManager::GetPlayer(1);
        engine::Fixed speed, slowness;
        for (const int32_t hero : me.heroInBattleSMID.GetReadOnlyArray())
            speed += BasicHeroManager::Instance().GetHero(hero)->GetBuffValue(Buff::add_attack_speed);
        for (const int32_t enemy : GVESoldierSystem::Instance().GetAllSoilder()) {
            engine::Fixed slower;
            BuffManagerV2::Instance().GetBuffValue(enemy, Buff::slow_move_speed, slower);
            slowness += slower;
        }
        course.insert(course.end(), {me.gold().ToInt(), me.soul().ToInt(), me.equipment_backpack.Count(),
                                     me.GetBuffValue(Buff::add_final_damage_percentage).ToInt(),
                                     speed.ToInt(), slowness.ToInt()});
        me.SetSoul(0);
        return course.size() < most;
    };
    level.Play({.equips = true}, 1);
    return course;
}

// Those that are more than a number that's added somewhere.
TEST(Talents, ChangeTheCourseOfABattle) {
    const std::vector<int64_t> without = Course({});
    const LevelCampaignConfigManager& stars = LevelCampaignConfigManager::Instance();
    for (const int32_t talent : {105, 107, 108, 109, 110, 116, 211, 212, 213, 311, 312,
                                 508, 511, 512, 513, 516, 517, 518, 603, 608, 609})
        EXPECT_TRUE(Course({talent}) != without) << stars.GetEndlessBookInfoById(talent)->name;
    EXPECT_EQ(Course({401}), without) << "that one is for the hall";
    EXPECT_EQ(Course({9999}), without);
}

}  // namespace
}  // namespace game
