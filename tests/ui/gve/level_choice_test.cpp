#include "ui/gve/level_choice.h"

#include <initializer_list>
#include <string>

#include "app/stores/player/data_state_manager.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "base/number_set.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

std::vector<int32_t> Levels(std::initializer_list<int32_t> levels) {
    std::vector<int32_t> words;
    for (const int32_t level : levels) tolvi::AddNumber(words, level - 1);
    return words;
}

// The prologue is level 1. Chapter 1 has 2, 3 and 4, and 5 and 6 as its hard ones; chapter 2 has 7 and 8, and
// 9 for the week.
class LevelChoiceTest : public StoreTest {
  protected:
    LevelChoiceTest() {
        LevelCampaignConfigVO campaign;
        campaign.week_challenge_count = 2;
        const auto add = [&](int32_t id, int32_t chapter, GVELevelType type) {
            LevelInfo& level = campaign.level_info.Add();
            level.level = id;
            level.chapter = chapter;
            level.hall_type = static_cast<int32_t>(type);
        };
        add(1, 0, GVELevelType::SINGLE_PROLOGUE);
        for (const int32_t id : {2, 3, 4}) add(id, 1, GVELevelType::NORMAL);
        for (const int32_t id : {5, 6}) add(id, 1, GVELevelType::HALL);
        for (const int32_t id : {7, 8}) add(id, 2, GVELevelType::NORMAL);
        add(9, 2, GVELevelType::WEEKCHALLENGE);
        Load<LevelCampaignConfigManager>(campaign);
        Settings({{SYSTEMCONFIG_ID::GVE_LEVELNUM, 0, {2, 3, 4, 5, 6, 7, 8, 9}},
                  {SYSTEMCONFIG_ID::PROLOOGUE_LEVELNUM, 0, {1}}});
    }

    void Play(const std::vector<int32_t>& open, const std::vector<int32_t>& passed,
              int32_t week_attempts = 0) {
        Store<UserCurrentDBVO>().SetData({.session_id = 812, .passed_gve_level = passed});
        progress.SetGveLevelInfo(
            {.unlock_gve_level = open, .guide_level_open = true, .week_challenge_times = week_attempts});
        DataStateManager::Instance().previousSelectChapter = -1;
    }

    CampaignProgress& progress = Store<CampaignProgress>();
};

TEST_F(LevelChoiceTest, ThePlayerGoesOnWhereHeIs) {
    const struct {
        const char* what;
        std::vector<int32_t> open, passed;
        int32_t last, week_attempts, chosen;
        bool is_hall;
    } cases[] = {
        {"nobody has played yet", Levels({1}), {}, -1, 0, 1, false},
        {"the first one after the prologue", Levels({1, 2}), Levels({1}), -1, 0, 2, false},
        {"the next one", Levels({1, 2, 3}), Levels({1, 2}), -1, 0, 3, false},
        {"the last one, as the next is closed", Levels({1, 2}), Levels({1, 2}), -1, 0, 2, false},
        {"what he has chosen, even if it's passed", Levels({1, 2, 3, 4}), Levels({1, 2, 3}), 2, 0, 2, false},
        {"a hard one", Levels({1, 2, 3, 4, 5}), Levels({1, 2, 3, 4}), 5, 0, 5, true},
        {"the next hard one, as each is won once", Levels({1, 2, 3, 4, 5, 6}), Levels({1, 2, 3, 4, 5}), 5, 0,
         6, true},
        {"one of the week", Levels({1, 7, 8, 9}), Levels({1, 7}), 9, 1, 9, false},
        {"the next one, as the week is over", Levels({1, 7, 8, 9}), Levels({1, 7}), 9, 2, 8, false},
        {"the first chapter, as nobody knows the level any more", Levels({1, 2}), Levels({1}), 99, 0, 2,
         false},
    };
    for (const auto& c : cases) {
        SCOPED_TRACE(c.what);
        Play(c.open, c.passed, c.week_attempts);
        progress.currentSelectLevel() = c.last;
        progress.isHall = !c.is_hall;
        EXPECT_EQ(LevelChoice::GetSelectLevel(), c.chosen);
        EXPECT_EQ(progress.isHall, c.is_hall);
    }
}

TEST_F(LevelChoiceTest, EachChapterHasItsOwn) {
    Play(Levels({1, 2, 3, 4, 7, 8, 9}), Levels({1, 2, 3, 4, 7}));
    progress.currentSelectLevel() = 3;
    EXPECT_EQ(LevelChoice::GetSelectLevelByChapter(1, false), 3);
    EXPECT_EQ(LevelChoice::GetSelectLevelByChapter(1, true), 5);
    EXPECT_EQ(LevelChoice::GetSelectLevelByChapter(2, false), 8);
    EXPECT_EQ(LevelChoice::GetSelectLevelByChapter(3, false), -1);
    // Who only looked into the shop finds what he had before him.
    DataStateManager::Instance().previousSelectChapter = 2;
    DataStateManager::Instance().previousSelectLevel = 7;
    EXPECT_EQ(LevelChoice::GetSelectLevelByChapter(2, false), 7);
    EXPECT_EQ(LevelChoice::GetSelectLevelByChapter(1, false), 3);
}

TEST_F(LevelChoiceTest, HardChaptersAreListedOnceTheyAreOpen) {
    const auto chapters = [](bool is_hall) {
        std::vector<int32_t> ids;
        for (const GveChapterModel& chapter : LevelChoice::Chapters(is_hall))
            ids.push_back(chapter.chapter_id);
        return ids;
    };
    Play(Levels({1, 2}), {});
    EXPECT_EQ(chapters(false), (std::vector{0, 1, 2})) << "with the prologue";
    EXPECT_EQ(chapters(true), std::vector<int32_t>());
    Play(Levels({1, 2, 5}), Levels({1}));
    EXPECT_EQ(chapters(false), (std::vector{1, 2}));
    EXPECT_EQ(chapters(true), std::vector{1});
}

TEST_F(LevelChoiceTest, LevelsAreNumberedByTheirKind) {
    Play(Levels({1, 2}), {});
    const struct {
        int32_t level, number;
    } cases[] = {{1, 1}, {2, 1}, {4, 3}, {5, 1}, {6, 2}, {7, 4}, {9, 0}};
    for (const auto& [level, number] : cases) {
        EXPECT_EQ(LevelChoice::NumberOf(*LevelCampaignConfigManager::Instance().GetLevelInfo(level)), number)
            << level;
    }
}

}  // namespace
}  // namespace game
