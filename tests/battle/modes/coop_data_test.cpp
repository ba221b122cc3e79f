/*
 * Checks when a crowd of enemies loses a prologue battle whose level sets no limit: 50 are
 * allowed, and the loss comes after 900 frames above that. The enemies rest, so their number only
 * grows as the test adds them. A statistic of the player must turn as soon as the limit is passed,
 * long before the loss.
 */
#include "battle/modes/coop_data.h"

#include <gmock/gmock.h>

#include "battle/loop/battle_events.h"
#include "battle/statistics/statistics_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "tests/battle/prologue_battle.h"

namespace game {
namespace {

TEST(CoopData, TooManyEnemiesForTooLongWin) {
    const PrologueTables tables;
    const TestTable<SinglePrologueLevelCampaignConfigManager, PrologueLevelCampaignConfigVO> levels{
        "prologue_level_campaign", R"({"level_info": [{"level": 1}]})"};  // without a limit of its own
    PrologueBattle battle({.spawns = PrologueBattle::RestingEnemies()});
    std::vector<int32_t> losses;  // frames
    battle.Do([&] {
        EVENT_DEFINE::SINGLE_PROLOGUE_BATTLE_RESULT.Listen(
            engine::Callback<void(C2S_SendGVEBattleResult)>([&](const C2S_SendGVEBattleResult& result) {
                if (!result.is_win) losses.push_back(result.end_frame);
            }));
    });
    battle.Play(20);
    const auto stayed_below = [&] {
        return battle.Do([] {
            return StatisticsManager::Instance().GetPlayerStaisVO(1)->never_reached_monster_num_limit.Get();
        });
    };
    // Exactly 50 still count as below the limit. The next one is too many.
    for (int i = 0; i < 50; ++i) battle.MakeEnemy("e1");
    battle.Play(30);
    EXPECT_TRUE(stayed_below());
    battle.MakeEnemy("e1");  // counts from frame 51 on
    // The battle stood at frame 50, so this ends at 950, the last frame without a loss. One more
    // makes it 951.
    battle.Play(900);
    EXPECT_FALSE(stayed_below());
    EXPECT_THAT(losses, ::testing::IsEmpty());
    battle.Play(1);
    EXPECT_THAT(losses, ::testing::ElementsAre(951));
}

}  // namespace
}  // namespace game
