/*
 * Plays endless battles on a LevelTrial and compares how they go with and without talents. A
 * course is one battle sampled over and over into a flat list of numbers, so two courses are equal
 * only if all samples agree and both lists are equally long. This needs battles that repeat
 * exactly, as the run without talents is the yardstick for the others. The room for heroes is read
 * directly instead, before and after a perk is added.
 */
#include <gmock/gmock.h>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "tests/battle/level_trial.h"

namespace game {
namespace {

using Buff = TriggerBuffType;

// What a player has of the abyss, twice a second for the first minutes. He spends his souls at once.
std::vector<int64_t> Course(const std::vector<int32_t>& talents) {
    // A call of watch adds 7 numbers, so 2 * 270 calls make 3780. Whoever adds a number to the
    // sample has to raise numbers too, or the course ends earlier.
    constexpr size_t numbers = 7, most = 2 * 270 * numbers;
    std::vector<int64_t> course;
    LevelTrial level{.mode = GameMode::endless,
                     .heroes = {603800, 603900, 604400, 604600, 602600, 602700, 603000, 603100, 601900},
                     .pads = {1, 2, 0, 3, 5, 8, 4, 6, 7, 9, 10, 11},
                     .talents = talents};
    level.watch = [&] {
        PlayerInGameVO& me = *PlayerInGameManager::GetPlayer(1);
        engine::Fixed speed, fire, slowness;
        for (const int32_t hero : me.heroInBattleSMID.GetReadOnlyArray()) {
            speed += BasicHeroManager::Instance().GetHero(hero)->GetBuffValue(Buff::add_attack_speed);
            engine::Fixed hotter;
            BuffManagerV2::Instance().GetBuffValue(hero, Buff::add_burn_damage_percentage, hotter);
            fire += hotter;
        }
        for (const int32_t enemy : GVESoldierSystem::Instance().GetAllSoilder()) {
            engine::Fixed slower;
            BuffManagerV2::Instance().GetBuffValue(enemy, Buff::slow_move_speed, slower);
            slowness += slower;
        }
        course.insert(course.end(), {me.gold().ToInt(), me.soul().ToInt(), me.equipment_backpack.Count(),
                                     me.GetBuffValue(Buff::add_final_damage_percentage).ToInt(),
                                     speed.ToInt(), fire.ToInt(), slowness.ToInt()});
        // The sample is taken before this, so the soul column holds what came in since the sample
        // before and not a running total.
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
    for (const int32_t talent : {105, 107, 108, 109, 110, 116, 211, 212, 213, 311, 312, 507,
                                 508, 511, 512, 513, 516, 517, 518, 602, 603, 608, 609})
        EXPECT_TRUE(Course({talent}) != without) << stars.GetEndlessBookInfoById(talent)->name;
    EXPECT_EQ(Course({401}), without) << "that one is for the hall";
    EXPECT_EQ(Course({9999}), without);
}

// One star brings room for heroes, and so does a perk.
TEST(Talents, LeaveRoomForWhatPerksBring) {
    constexpr int32_t more_people_star = 104, more_people_perk = 4;
    std::vector<int32_t> limits;
    LevelTrial level{
        .mode = GameMode::endless, .heroes = {603800}, .pads = {1}, .talents = {more_people_star}};
    level.watch = [&] {
        limits.push_back(PlayerInGameManager::GetPlayer(1)->population_limit);
        // The limit is noted before the perk is added, so limits[1] is still without it. The
        // fourth sample is the one compared, which leaves the perk two calls to take effect.
        if (limits.size() == 2) HykesInGameManager::Instance().AddHykes(1, more_people_perk);
        return limits.size() < 4;
    };
    level.Play({.most_actions = 0}, 3);
    ASSERT_EQ(limits.size(), 4u);
    EXPECT_EQ(limits[3] - limits[1], 2);
}

}  // namespace
}  // namespace game
