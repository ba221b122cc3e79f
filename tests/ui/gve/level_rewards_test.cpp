#include "ui/gve/level_rewards.h"

#include <gmock/gmock.h>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/progress/campaign_progress.h"
#include "base/number_set.h"
#include "tests/ui/screen_test.h"

namespace game {
namespace {

using testing::ElementsAre;

constexpr int32_t paying_level = 4;  // pays for waves 5 and 10, and for the victory in wave 13

std::vector<std::string> Titles(const LevelRewards::Rows& rows) {
    std::vector<std::string> titles;
    for (const LevelReward& row : rows) titles.push_back(row.title);
    return titles;
}
std::vector<bool> Received(const LevelRewards::Rows& rows) {
    std::vector<bool> received;
    for (const LevelReward& row : rows) received.push_back(row.received);
    return received;
}
int64_t Silver(const LevelReward& row) {
    for (const ItemAnyInfo& info : row.rewards) {
        if (info.item_type == ITEM_TYPE::resource && info.item_id == 0) return info.item_count;
    }
    return 0;
}

struct LevelRewardsTest : ScreenTest {
    CampaignProgress& progress = Store<CampaignProgress>();
};

TEST_F(LevelRewardsTest, TellWhatWasPaidOnce) {
    EXPECT_THAT(Titles(LevelRewards::First(paying_level)),
                ElementsAre("首次通关", "首次守过第 5 波", "首次守过第 10 波"));
    progress.gveLevelInfo.level_infos = {{.level = paying_level + 1, .received_stages = {10}},
                                         {.level = paying_level, .received_stages = {5}}};
    EXPECT_THAT(Received(LevelRewards::First(paying_level)), ElementsAre(false, true, false));
    tolvi::AddNumber(Store<UserCurrentDBVO>().passed_gve_level, paying_level - 1);
    EXPECT_THAT(Received(LevelRewards::First(paying_level)), ElementsAre(true, true, false));
    EXPECT_TRUE(LevelRewards::First(99).empty());
}

TEST_F(LevelRewardsTest, TheVictoryStandsFirstAndAtTheEnd) {
    const LevelRewards::Rows before = LevelRewards::Waves(paying_level);
    ASSERT_THAT(Titles(before), ElementsAre("每次通关", "5 波", "10 波", "13 波"));
    EXPECT_EQ(before[0].rewards, before[3].rewards);
}

TEST_F(LevelRewardsTest, DamageIsPaidOnceUpToTheHighest) {
    progress.gveLevelInfo.level_infos = {{.level = paying_level, .drawn_damage = engine::BigInt(100'000)}};
    const LevelRewards::Rows first = LevelRewards::FinalDamage(paying_level, true);
    EXPECT_THAT(Titles(first), ElementsAre("最终伤害 1万", "最终伤害 10万", "最终伤害 100万"));
    EXPECT_THAT(Received(first), ElementsAre(true, true, false));
    const LevelRewards::Rows usual = LevelRewards::FinalDamage(paying_level, false);
    EXPECT_THAT(Received(usual), ElementsAre(false, false, false));
    EXPECT_GT(Silver(usual[0]), 0);
}

}  // namespace
}  // namespace game
