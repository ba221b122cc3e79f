#include "battle/modes/red_card_unlock_in_battle_manager.h"

#include <gmock/gmock.h>

#include "battle/commands/heroes/hero_field.h"
#include "battle/commands/kill_rewards.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_events.h"
#include "config/constants/hero_colour.h"
#include "tests/battle/prologue_battle.h"
#include "tests/support/table_file.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

using ::testing::EndsWith;
using ::testing::SizeIs;

TEST(RedCardUnlockInBattleManager, MeasureHeroesKillsWavesAndPopulation) {
    const PrologueTables tables{};
    const TestTable<HeroConfigManager, HeroConfigVO> heroes{"hero_config", R"({
        "hero": {
            "600100": {"index": 1, "colour": 2, "population": 1, "hero_style": 5},
            "600200": {"index": 2, "colour": 1, "population": 1, "hero_style": 4}},
        "skin_list": [
            {"skin_id": 600100, "hero_config_id": 600100, "hero_original_id": 600100, "battle_colour": 2,
             "skill_id": "empty"},
            {"skin_id": 600200, "hero_config_id": 600200, "hero_original_id": 600200, "battle_colour": 1,
             "skill_id": "empty"}],
        "red_skin_task": {
            "10": {"task_id": 10}, "11": {"task_id": 11}, "12": {"task_id": 12}, "13": {"task_id": 13},
            "14": {"task_id": 14}, "15": {"task_id": 15}, "16": {"task_id": 16}},
        "unlock_task": {
            "10": {"task_id": 10, "task_type": 0, "target_value": 2, "param": [4, 2], "desc": "SYSTEM_TIPS_1676"},
            "11": {"task_id": 11, "task_type": 1, "target_value": 3, "desc": "SYSTEM_TIPS_1676"},
            "12": {"task_id": 12, "task_type": 2, "target_value": 2, "param": [3, 1], "desc": "SYSTEM_TIPS_1676"},
            "13": {"task_id": 13, "task_type": 3, "target_value": 8, "desc": "SYSTEM_TIPS_1676"},
            "14": {"task_id": 14, "task_type": 4, "target_value": 2, "desc": "SYSTEM_TIPS_1676"},
            "15": {"task_id": 15, "task_type": 5, "target_value": 7, "param": [600100, 600200],
                   "desc": "SYSTEM_TIPS_1676"},
            "16": {"task_id": 16, "task_type": 9, "target_value": 0}}})"};
    PrologueBattle battle;
    battle.Do([&] {
        const int64_t hero = Shop::DoMakeHero(1, 600100, 1, 0, 0, 0);
        Shop::DoMakeHero(1, 600200, 3, 0, 0, 1);
        battle.Player().AddPopExp(6);
        for (const bool is_killed : {true, false, true}) {
            EVENT_DEFINE::STATISTICS_ADD_LOG.Raise(int64_t{1} << 32 | hero, 5, false, is_killed, 1, 0);
        }
        // An enemy that nobody has hit leaves the field, too.
        Shop::EnemyDead({.attacker_session_id = 1, .enemy_owner_session_id = 1});

        RedCardUnlockInBattleManager tasks;
        for (int32_t skin_id = 10; skin_id <= 16; ++skin_id) tasks.InitRedCard(1, skin_id);
        EXPECT_THAT(tasks.GetPlayerUnlockedRedCardSkinIds(1), SizeIs(6));
        EXPECT_THAT(tasks.FrameUpdate(7), SizeIs(0));
        const std::string_view progress[] = {" 1/2", " 2/3", " 1/2", " 7/8", " 1/2", " 6/7"};
        for (int32_t task = 0; task < 6; ++task) {
            EXPECT_THAT(tasks.GetUnlockProgressDescription(1, 10 + task),
                        EndsWith(std::string(progress[task])));
        }
        ASSERT_THAT(tasks.FrameUpdate(8), SizeIs(1));
        EXPECT_TRUE(tasks.CanUnlockRedCard(1, 13));
        EXPECT_THAT(tasks.FrameUpdate(9), SizeIs(0));
        EXPECT_EQ(tasks.GetUnlockProgressDescription(1, 16), "无任务");
    });
}

// Without a task he never joins a battle.
TEST(SampleContent, HasATaskForEachRedHero) {
    constexpr size_t red = 3;
    const auto heroes = TableOf<HeroConfigVO>(SampleContent().Resource("hero_config.bytes"));
    const auto shop = TableOf<ShopConfigVO>(SampleContent().Resource("shop_config.bytes"));
    ASSERT_GT(shop.hero_shop_list.size(), red);
    for (const SkinDataVO& skin : heroes.skin_list) {
        if (!Has(shop.hero_shop_list[red], skin.hero_original_id)) continue;
        EXPECT_NE(heroes.red_skin_task.Find(skin.skin_id), nullptr) << skin.skin_id;
    }
}

// Its levels tell the tasks, too: who has done them can draw him in the end.
TEST(SampleContent, HasAChanceForRedHeroesInThePrologue) {
    const TestBattle battle({.mode = GameMode::single_prologue});
    battle.Do([] {
        const BattleConfigManager& level = BattleConfigManager::Instance();
        EXPECT_GT(ItemAt(level.GetHeroStep(level.GetPopulationMaxLevel(), 0), HeroColour::red), 0);
    });
}

}  // namespace
}  // namespace game
