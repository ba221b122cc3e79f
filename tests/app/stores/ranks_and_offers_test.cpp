#include "app/stores/belongings/offers.h"
#include "app/stores/player/pop_up_queue.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/store.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "config/records/shared.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

class PopUpQueueTest : public StoreTest {
  protected:
    PopUpQueue& store = Store<PopUpQueue>();
};

TEST_F(PopUpQueueTest, HasOneOfEachTypeInOrder) {
    store.AddAnyPop({.pop_type = AnyUpPop_Type::ENDLESS_OPEN});
    store.AddAnyPop({.pop_type = AnyUpPop_Type::LEVELUP, .levelupData = {.level = 5}});
    store.AddAnyPop({.pop_type = AnyUpPop_Type::LEVELUP, .levelupData = {.level = 6}});
    ASSERT_EQ(store.anyUp_PopList.size(), 2u);
    EXPECT_EQ(store.anyUp_PopList[0].levelupData.level, 5);
    EXPECT_EQ(store.anyUp_PopList[1].pop_type, AnyUpPop_Type::ENDLESS_OPEN);
}

class PvpRanksTest : public StoreTest {
  protected:
    void Tell(int32_t normal_top, int32_t fair_top = 0) {
        store.SetPvpRankInfo({.normal_rank_info = {.season_top_rank_level_info = {.rank_level = normal_top}},
                              .fair_rank_info = {.season_top_rank_level_info = {.rank_level = fair_top}},
                              .box_drawn_list = {1}});
    }

    PvpRanks& store = Store<PvpRanks>();
};

TEST_F(PvpRanksTest, AnnounceTheWorldsRankingOnce) {
    Settings({{SYSTEMCONFIG_ID::WORLDRANK_OPEN, 4}});
    Tell(4);  // known from the start
    Tell(3);
    EXPECT_TRUE(Store<PopUpQueue>().anyUp_PopList.empty());
    Tell(4);
    ASSERT_EQ(Store<PopUpQueue>().anyUp_PopList.size(), 1u);
    EXPECT_EQ(Store<PopUpQueue>().anyUp_PopList[0].pop_value, 4);
    Store<PopUpQueue>().anyUp_PopList.clear();
    Tell(4, 3);
    Tell(4, 4);
    EXPECT_TRUE(Store<PopUpQueue>().anyUp_PopList.empty()) << "the other arena came as far";
    Tell(5);
    EXPECT_TRUE(Store<PopUpQueue>().anyUp_PopList.empty());

    Tell(3);
    store.history_pvpSeasonInfo.SetData(
        {.fair_season_infos = {{.season_id = 2, .rank_level_info = {.rank_level = 4}}}});
    Tell(4);
    EXPECT_TRUE(Store<PopUpQueue>().anyUp_PopList.empty());  // an earlier season came as far
}

TEST_F(PvpRanksTest, RememberTheBestOfAllSeasons) {
    PVPSeasonInfo& history = store.history_pvpSeasonInfo;
    history.SetData({.season_infos = {{.season_id = 1, .rank_level_info = {.rank_level = 7}}}});
    history.SetData({.season_infos = {{.season_id = 2, .rank_level_info = {.rank_level = 3}}},
                     .fair_season_infos = {{.season_id = 3, .rank_level_info = {.rank_level = 5}}}});
    EXPECT_EQ(history.GetMaxRankLevel(), 7);
    EXPECT_EQ(history.GetSeasonMaxRankLevel(2), 3);
    EXPECT_EQ(history.GetSeasonMaxRankLevel(3), 0);  // only in the fair arena
    Tell(2, 8);
    EXPECT_EQ(store.MaxRankLevel(), 8);
}

TEST_F(PvpRanksTest, SeasonRewardsEndWithTheLastBox) {
    PVPLevelCampaignConfigVO config;
    Load<PVPLevelCampaignConfigManager>(config);
    EXPECT_TRUE(store.IsSeasonRewardFinish());
    config.season_award.Add().id = 1;
    config.season_award.Add().id = 2;
    Load<PVPLevelCampaignConfigManager>(config);
    Tell(1);
    EXPECT_FALSE(store.IsSeasonRewardFinish());
    store.pvp_rank_info.box_drawn_list.push_back(2);
    EXPECT_TRUE(store.IsSeasonRewardFinish());
    Load<PVPLevelCampaignConfigManager>(PVPLevelCampaignConfigVO());
}

class OffersTest : public StoreTest {
  protected:
    Offers& store = Store<Offers>();
};

TEST_F(OffersTest, TheBattlePassTellsWhetherSomethingWaits) {
    const struct {
        S2C_BattlePassSimpleInfo info;
        bool waits;
    } cases[] = {
        {{.level = -1}, false},
        {{.level = 0}, true},
        {{.level = 1, .receive_states = {0b0101}}, false},
        {{.is_senior = true, .level = 1, .receive_states = {0b0101}}, true},
        {{.is_senior = true, .level = 2, .receive_states = {0b101010}}, false},
        {{.is_senior = true, .level = 2, .receive_states = {0b001010}}, true},
    };
    for (const auto& c : cases) {
        store.SetBattlePass({.simple_info = c.info});
        EXPECT_EQ(store.HasRewardCanReceive(), c.waits) << c.info.level;
    }
}

TEST_F(OffersTest, TakeWhatTheServerTells) {
    store.UpdateNewBoxInfo({.infos = {{.id = 3, .has_bought_times = 2}, {.id = -1, .has_bought_times = 9}}});
    EXPECT_EQ(store.newboxes, (tolvi::OrderedMap<int32_t, int32_t>{{3, 2}}));
    store.UpdateFirstExchargeInfo({.has_bought = true, .recived_days = {1, 2}});
    EXPECT_TRUE(store.is_open_first_activity);
    EXPECT_EQ(store.recived_days, (std::vector{1, 2}));
    store.getAdvertisInfoAll.advertise_info_all = {{.advertise_type = 4, .received_times = 6}};
    EXPECT_EQ(store.GetAdvertiseReceiveTimes(4), 6);
    EXPECT_EQ(store.GetAdvertiseReceiveTimes(5), 0);
}

}  // namespace
}  // namespace game
