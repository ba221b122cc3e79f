#include "app/stores/progress/campaign_progress.h"

#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_levels.h"
#include "app/stores/progress/progress_events.h"
#include "app/stores/store.h"
#include "app/tutorials/tutorial_db_manager.h"
#include "base/number_set.h"
#include "config/managers/levels/endless_level_campaign_config_manager.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

// Sets of levels, as servers send them.
std::vector<int32_t> Levels(std::initializer_list<int32_t> levels) {
    std::vector<int32_t> words;
    for (const int32_t level : levels) tolvi::AddNumber(words, level - 1);
    return words;
}

// The prologue is level 1; chapter 1 has levels 7 and 8, chapter 2 levels 9 to 12 and 40: of each kind one.
class CampaignProgressTest : public StoreTest {
  protected:
    CampaignProgressTest() {
        LevelCampaignConfigVO campaign;
        const auto add = [&](int32_t id, int32_t chapter, int32_t hall_type) {
            LevelInfo& level = campaign.level_info.Add();
            level.level = id;
            level.chapter = chapter;
            level.hall_type = hall_type;
        };
        add(1, 0, 5);
        add(7, 1, 0);
        add(8, 1, 0);
        add(9, 2, 0);
        add(10, 2, 1);  // hall
        add(11, 2, 4);  // week
        add(12, 2, 2);  // neither
        add(40, 2, 0);
        Load<LevelCampaignConfigManager>(campaign);
        Settings({{SYSTEMCONFIG_ID::GVE_LEVELNUM, 0, {7, 8, 9, 10, 11, 12, 40}},
                  {SYSTEMCONFIG_ID::PROLOOGUE_LEVELNUM, 0, {1}},
                  {SYSTEMCONFIG_ID::GVE_SELECT_GUIDE_LEVEL, 0, {7, 9}}});
        Store<UserCurrentDBVO>().SetData({.session_id = 812});
    }

    static std::vector<int32_t> Ids(const std::vector<LevelOpenData>& levels) {
        std::vector<int32_t> ids;
        for (const LevelOpenData& level : levels) ids.push_back(level.levelID);
        return ids;
    }

    CampaignProgress& store = Store<CampaignProgress>();
};

TEST_F(CampaignProgressTest, SortsLevelsIntoChapters) {
    EXPECT_EQ(store.GetChapterNum(false), 2);
    EXPECT_EQ(Ids(store.GetChapterInfo(2, false)->levelList), (std::vector{9, 40}));
    EXPECT_EQ(Ids(store.GetChapterInfo(2, true)->levelList), (std::vector{9, 11, 40}));
    EXPECT_EQ(Ids(store.GetChapterInfo(2, true)->hallLevelList), (std::vector{10}));
    EXPECT_FALSE(store.GetChapterInfo(3, true));
    EXPECT_EQ(Store<UserCurrentDBVO>().gve_select_guide_chapter, 2);
}

TEST_F(CampaignProgressTest, FindsNeighboursAcrossChapters) {
    struct {
        int32_t level, next, previous;
    } const cases[] = {{0, 7, 7}, {7, 8, 7}, {8, 9, 7}, {9, 40, 8}, {40, 40, 9}, {10, -1, -1}, {99, -1, -1}};
    for (const auto& [level, next, previous] : cases) {
        EXPECT_EQ(store.GetNextLevel(level), next) << level;
        EXPECT_EQ(store.GetPreviousLevel(level), previous) << level;
    }
}

TEST_F(CampaignProgressTest, KnowsWhatIsOpenAndPassed) {
    store.SetGveLevelInfo({.unlock_gve_level = Levels({7, 8, 9, 10, 11})});
    EXPECT_EQ(store.GetGveMaxOpenLevel(LevelKinds::All), 11);
    EXPECT_EQ(store.GetGveMaxOpenLevel(LevelKinds::WithoutHall), 11);
    EXPECT_EQ(store.GetGveMaxOpenLevel(LevelKinds::WithoutHallAndWeek), 9);
    EXPECT_FALSE(store.isUseGveSelectGuide());
    Store<UserCurrentDBVO>().passed_gve_level = Levels({7, 8, 10});
    EXPECT_EQ(store.GetGveMaxPassLevel(), 8);
    EXPECT_TRUE(Store<UserCurrentDBVO>().IsPassLastByLevel(7));
    EXPECT_FALSE(Store<UserCurrentDBVO>().IsPassLastByLevel(9));
    EXPECT_TRUE(store.isPassLevelByChapterAndIndex(1, 2));
    EXPECT_FALSE(store.isPassLevelByChapterAndIndex(1, 3));
    EXPECT_FALSE(store.isPassLevelByChapterAndIndex(1, 0));

    store.SetGveLevelInfo({.unlock_gve_level = Levels({7})});
    EXPECT_TRUE(store.isUseGveSelectGuide());
    EXPECT_FALSE(store.GveIsOpenLevel(0));
    EXPECT_FALSE(store.GveIsOpenLevel(33));
}

TEST_F(CampaignProgressTest, HallsAreAnnouncedOnce) {
    EXPECT_TRUE(store.IsHasHallByChapter(2));
    EXPECT_FALSE(store.IsHasHallByChapter(1));
    EXPECT_FALSE(store.IsShowHallOpenTips(2));
    store.SetGveLevelInfo({.unlock_gve_level = Levels({10})});
    EXPECT_TRUE(store.IsShowHallOpenTips(2));
    TutorialDBManager::Instance().SetTutorialFinishValue(TutorialType::HALL_TIPS, 2);
    EXPECT_FALSE(store.IsShowHallOpenTips(2));
    EXPECT_TRUE(store.IsOpenHallByChapter(2));
}

TEST_F(CampaignProgressTest, RedDotsOfChaptersOnlyRise) {
    Heard changes(EVENT_DEFINE::GVE_INFO_UPDATA);
    store.SetGveLevelInfo({.unlock_gve_level = Levels({7, 9, 10})});
    EXPECT_EQ(store.newChpater_Redpoint(), 2);
    EXPECT_EQ(store.newChpater_Redpointhall(), 2);
    store.SetGveLevelInfo({.unlock_gve_level = Levels({7})});
    EXPECT_EQ(store.newChpater_Redpoint(), 2);
    EXPECT_EQ(changes.count, 2);
}

TEST_F(CampaignProgressTest, ThePrologueComesFirstForSomePlayers) {
    EXPECT_EQ(Store<UserCurrentDBVO>().prologueLevelEndID, 1);
    EXPECT_FALSE(store.IsHasPrologue());
    store.SetGveLevelInfo({.guide_level_open = true});
    EXPECT_TRUE(store.IsHasPrologue());
    EXPECT_EQ(store.initChapter, 0);
    EXPECT_EQ(store.GetChapterNum(true), 3);
    Store<UserCurrentDBVO>().UpdateData({.session_id = 812, .passed_gve_level = Levels({1})});
    EXPECT_FALSE(store.IsHasPrologue());
    EXPECT_EQ(store.initChapter, 1);
    EXPECT_EQ(store.GetChapterNum(true), 2);
}

TEST_F(CampaignProgressTest, EndlessOpensWithItsFirstLevel) {
    EndlessLevelCampaignConfigVO endless;
    endless.level_info.Add().level = 3;
    Load<EndlessLevelCampaignConfigManager>(endless);
    EXPECT_FALSE(store.IsOpenEndless());
    EXPECT_EQ(store.EndlessGetMaxWave(3), 0);
    store.SetEndlessInfo({.level_infos = {{.level = 3, .total_mainland_exp = 70}},
                          .unlock_level = Levels({3}),
                          .level_to_recevied_wave = {{3, 12}}});
    EXPECT_TRUE(store.IsShowEndlessOpenTips(1));
    EXPECT_EQ(store.EndlessGetMaxWave(3), 12);
    EXPECT_EQ(store.EndlessGetMainLandExp(3), 70);
    EXPECT_EQ(store.EndlessGetMainLandExp(4), 0);
}

TEST_F(CampaignProgressTest, SecretRoomsNameThoseWhoHoldTheKeys) {
    store.SetSecretRoomInfo(
        {.room_id = 4,
         .player_state_list = {{.session_id = 30, .name = "Lin"}},
         .index_to_key_info = {{0, {.session_id = 30}}, {1, {.session_id = 31, .goods_id = 5}}}});
    EXPECT_EQ(store.secret_room_info.room_id, 4);
    EXPECT_EQ(store.secret_room_info.index_to_key_info.At(0).player_name, "Lin");
    EXPECT_EQ(store.secret_room_info.index_to_key_info.At(1).player_name, "");
    EXPECT_EQ(store.secret_room_info.index_to_key_info.At(1).goods_id, 5);
}

}  // namespace
}  // namespace game
