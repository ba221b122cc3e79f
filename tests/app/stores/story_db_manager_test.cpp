#include "app/stores/progress/story_db_manager.h"

#include "app/stores/player/function_opening.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "config/managers/items/shop_config_manager.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

class StoryTest : public StoreTest {
  protected:
    StoryTest() {
        story.Clear();
        story.UpdateStoryInfo({.unlocked_infos = {{2, {21, 22}}, {3, {31, 32, 33}}, {9, {}}},
                               .passed_infos = {{2, {21}}},
                               .used_stamina = 40,
                               .past_buy_times = 2});
        Store<FunctionOpening>().story_open_max_chapter = 3;
    }
    ~StoryTest() override { story.Clear(); }

    StoryDBManager& story = StoryDBManager::Instance();
};

TEST_F(StoryTest, KnowsWhichLevelsAreOpen) {
    EXPECT_TRUE(story.StoryIsOpenLevel(3, 32));
    EXPECT_FALSE(story.StoryIsOpenLevel(2, 32));
    EXPECT_FALSE(story.StoryIsOpenLevel(7, 32));
    EXPECT_TRUE(story.StoryIsPassLevel(21));
    EXPECT_FALSE(story.StoryIsPassLevel(22));
    EXPECT_EQ(story.GetChapterByLevel(33), 3);
    EXPECT_EQ(story.GetChapterByLevel(99), -1);
    EXPECT_EQ(story.GetMaxOpenLevelByChapter(2), 22);
    EXPECT_EQ(story.GetMaxOpenLevelByChapter(9), -1);
    EXPECT_EQ(story.GetStartLevelByChapter(3, 32), 32);
    EXPECT_EQ(story.GetStartLevelByChapter(3, 22), 31);
    EXPECT_EQ(story.GetStartLevelByChapter(4, 22), -1);
    // The server has opened more than this client may show.
    EXPECT_EQ(story.GetStoryMaxChapter(), 3);
    EXPECT_EQ(story.GetStoryMinChapter(), 2);
    story.Clear();
    EXPECT_EQ(story.GetStoryMaxLevel(), 0);
    EXPECT_EQ(story.GetStoryMaxChapter(), 0);
}

TEST_F(StoryTest, NoblePlayersHaveMoreStaminaAndSkipBattles) {
    ShopConfigVO shop;
    const int32_t levels[][3] = {{10, 0, 0}, {10, 3, 0}, {20, 3, 1}};  // stamina, purchases, skipping
    for (const auto& level : levels) {
        MoneyRewardVO& row = shop.money_reward.Add();
        row.level = static_cast<int32_t>(shop.money_reward.Count());
        for (int32_t kind = 0; kind < 3; ++kind) row.privileges.push_back({15 + kind, level[kind]});
    }
    Load<ShopConfigManager>(shop);
    Store<UserCurrentDBVO>().story_stamina_max = 100;
    const struct {
        int32_t noble_level, stamina, next_with_purchases, next_that_skips;
        bool skips;
    } cases[] = {
        {0, 100, 2, 3, false}, {1, 110, 2, 3, false}, {2, 110, -1, 3, false}, {3, 120, -1, -1, true}};
    for (const auto& player : cases) {
        SCOPED_TRACE(player.noble_level);
        Store<UserCurrentDBVO>().noble_level = player.noble_level;
        EXPECT_EQ(story.GetMaxStamina(), player.stamina);
        EXPECT_EQ(story.GetNoblelevelByBuyStaminaCountUp(), player.next_with_purchases);
        EXPECT_EQ(story.GetNoblelevelByPassFight(), player.next_that_skips);
        EXPECT_EQ(story.IsCanPassFight(), player.skips);
    }
}

TEST_F(StoryTest, CardsAllowDoubleSpeedWhileTheyLast) {
    ShopConfigVO shop;
    shop.vip_shop.Add(7).vip_type = {4};
    Load<ShopConfigManager>(shop);
    EXPECT_FALSE(story.IsCanSpeed());
    for (const auto& [expires, is_fast] : {std::pair(int64_t{-1}, true), {now, false}, {now + 1, true}}) {
        story.vipInfo.vip_infos = {{.type = 4, .expire_time = expires}};
        EXPECT_EQ(story.IsCanSpeed(), is_fast) << expires;
    }
}

TEST_F(StoryTest, LeadsIntoTheNextLevel) {
    const Heard leads(EVENT_DEFINE::STORY_INTO_BATTLE);
    story.SendIntoBattle(23);
    EXPECT_EQ(BattleReadyManager::Instance().battle_level, 23);
    EXPECT_EQ(leads.count, 1);
}

}  // namespace
}  // namespace game
