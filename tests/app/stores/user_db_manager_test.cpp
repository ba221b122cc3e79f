#include "app/stores/user_db_manager.h"

#include "app/stores/belongings/backpack.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/progress/pvp_ranks.h"
#include "app/stores/store.h"
#include "base/serialization/byte_buf.h"
#include "base/storage/file_system.h"
#include "config/constants/define.h"
#include "config/managers/items/item_config_manager.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

class UserDBManagerTest : public StoreTest {
  protected:
    UserDBManagerTest() {
        LevelCampaignConfigVO campaign;
        LevelInfo& level = campaign.level_info.Add();
        level.level = 120105;
        level.chapter = 5;
        level.hall_type = 1;
        Load<LevelCampaignConfigManager>(campaign);
    }
    void LogIn(int32_t session_id) {
        Store<UserCurrentDBVO>().session_id = session_id;
        store.InitPlayerPrefsData();
    }
    static std::optional<std::string> SavedProgress(int32_t session_id) {
        EXPECT_TRUE(tolvi::SaveQueue::Instance().Finish());
        return tolvi::FileSystem::ReadEncryptionDB(engine::Concat("gvelevel_data", session_id));
    }

    UserDBManager& store = UserDBManager::Instance();
    engine::Preferences& preferences = engine::Preferences::Shared();
};

TEST_F(UserDBManagerTest, AFirstLoginFindsNothing) {
    LogIn(812);
    EXPECT_EQ(Store<CampaignProgress>().current_GveData_List, std::vector<int32_t>(10, -1));
    EXPECT_EQ(store.current_use_pet_id, 900001);
    EXPECT_EQ(store.ban_card_pool_index, 0);
    EXPECT_EQ(Store<CampaignProgress>().currentSelectChapter, -1);
    EXPECT_EQ(SavedProgress(812), "[-1,-1,-1,-1,-1,-1,-1,-1,-1,-1]");
}

TEST_F(UserDBManagerTest, ProgressOfEarlierVersionsIsTakenOver) {
    preferences.SetInt("812curgvelevel", 120105);
    preferences.SetText("812chapter_redpoint", "3,2");
    LogIn(812);
    EXPECT_EQ(Store<CampaignProgress>().currentSelectLevel(), 120105);
    EXPECT_EQ(Store<CampaignProgress>().newChpater_Redpoint(), 3);
    EXPECT_EQ(Store<CampaignProgress>().preChpater_Redpoint(), 2);
    EXPECT_EQ(Store<CampaignProgress>().currentSelectChapter, 5);
    EXPECT_TRUE(Store<CampaignProgress>().isHall);
    EXPECT_EQ(SavedProgress(812), "[120105,3,2,-1,-1,-1,-1,-1,-1,-1]");

    // A file is older than these, and newer than nothing.
    tolvi::ByteBuf file(12);
    file.Write(std::vector{7, 4});
    const std::string path = DEFINE::GVE_FILE_PATH() + "813gve_data";
    ASSERT_TRUE(engine::WriteFile(path, file.GetRaw()));
    preferences.SetInt("813curgvelevel", 120105);
    LogIn(813);
    EXPECT_EQ(SavedProgress(813), "[7,4,-1,-1,-1,-1,-1,-1,-1,-1]");
    ASSERT_TRUE(engine::WriteFile(path, file.GetRaw().subspan(0, 5)));
    LogIn(813);
    EXPECT_EQ(Store<CampaignProgress>().currentSelectLevel(), 7);
}

TEST_F(UserDBManagerTest, RedDotsOfEarlierVersionsMayBeBroken) {
    struct {
        std::string_view text;
        int32_t new_chapter, seen_chapter;
    } const cases[] = {{"3", -1, -1}, {"a,b", -1, -1}, {"3,b", 3, -1}, {",4", -1, 4}, {"1,2,3", -1, -1}};
    int32_t session_id = 900;
    for (const auto& [text, new_chapter, seen_chapter] : cases) {
        preferences.SetText(engine::Concat(++session_id, "chapter_redpoint"), text);
        LogIn(session_id);
        EXPECT_EQ(Store<CampaignProgress>().newChpater_Redpoint(), new_chapter) << text;
        EXPECT_EQ(Store<CampaignProgress>().preChpater_Redpoint(), seen_chapter) << text;
    }
}

TEST_F(UserDBManagerTest, StoredProgressIsFittedUntrusted) {
    struct {
        std::string_view stored;
        std::vector<int32_t> read;
    } const cases[] = {
        {"[5]", {5, -1, -1, -1, -1, -1, -1, -1, -1, -1}},
        {"[1,2,3,4,5,6,7,8,9,10,11,12]", {1, 2, 3, 4, 5, 6, 7, 8, 9, 10}},
        {"null", std::vector<int32_t>(10, -1)},
        {"{", std::vector<int32_t>(10, -1)},
    };
    for (const auto& [stored, read] : cases) {
        tolvi::FileSystem::SaveEncryptionDB("gvelevel_data812", stored);
        LogIn(812);
        EXPECT_EQ(Store<CampaignProgress>().current_GveData_List, read) << stored;
    }
}

TEST_F(UserDBManagerTest, EachPlayerFindsTheirOwn) {
    ItemConfigVO items;
    items.quick_chat_default.Add().chat_desc = "HELLO";
    Load<ItemConfigManager>(items);

    LogIn(812);
    store.ban_card_pool_index = 2;
    store.liked_cost_hint = 1;
    store.current_use_pet_id = 900007;
    Store<CampaignProgress>().currentSelectLevel() = 120105;
    Store<CampaignProgress>().SaveGveData();
    EXPECT_EQ(store.quick_chat_list, std::vector<std::string>{"HELLO"});
    store.quick_chat_list = {"到我这里来", "\"quoted\""};
    store.SaveQuickChatData();
    Store<Backpack>().UpdatePackageBase({.item_package = {{.pid = 7, .num = 3}}});
    Store<PvpRanks>().history_pvpSeasonInfo.normal_rank_level = 9;
    BattleReadyManager::Instance().room_id = 4;
    BattleReadyManager::Instance().pve_current_day_max_damage = 1000;

    LogIn(813);
    EXPECT_EQ(store.ban_card_pool_index, 0);
    EXPECT_EQ(store.current_use_pet_id, 900001);
    EXPECT_EQ(Store<CampaignProgress>().currentSelectLevel(), -1);
    EXPECT_EQ(store.quick_chat_list, std::vector<std::string>{"HELLO"});
    EXPECT_EQ(Store<Backpack>().GetItemNumByConfigyID(7), 0);
    EXPECT_EQ(Store<PvpRanks>().MaxRankLevel(), 0);
    EXPECT_EQ(BattleReadyManager::Instance().room_id, -1);
    EXPECT_EQ(BattleReadyManager::Instance().pve_current_day_max_damage, 0);

    Store<PvpRanks>().history_pvpSeasonInfo.normal_rank_level = 3;
    LogIn(813);  // the same player comes back
    EXPECT_EQ(Store<PvpRanks>().MaxRankLevel(), 3);

    LogIn(812);
    EXPECT_EQ(store.ban_card_pool_index, 2);
    EXPECT_EQ(store.liked_cost_hint, 1);
    EXPECT_EQ(store.current_use_pet_id, 900007);
    EXPECT_EQ(Store<CampaignProgress>().currentSelectChapter, 5);
    EXPECT_EQ(store.quick_chat_list, (std::vector<std::string>{"到我这里来", "\"quoted\""}));
}

TEST_F(UserDBManagerTest, SavesNothingWithoutAPlayer) {
    store.SavePlayerPrefsData();
    EXPECT_FALSE(preferences.Has("0pet_id"));
    EXPECT_FALSE(preferences.Has("812pet_id"));
    LogIn(812);
    store.current_use_pet_id = 900007;
    store.SavePlayerPrefsData();
    EXPECT_EQ(preferences.GetInt("812pet_id"), 900007);
}

TEST_F(UserDBManagerTest, TheDeviceKeepsItsAccount) {
    store.InitUserData();
    const std::string id = DEFINE::wechat_id;
    EXPECT_FALSE(id.empty());
    DEFINE::wechat_id = "";
    store.InitUserData();
    EXPECT_EQ(DEFINE::wechat_id.Get(), id);
    store.InitUserData("other");
    DEFINE::wechat_id = "";
    store.InitUserData();
    EXPECT_EQ(DEFINE::wechat_id.Get(), "other");
    EXPECT_FALSE(preferences.Has("current_user_vo_wechatid"));  // where everybody could read it
}

TEST_F(UserDBManagerTest, AnAccountInTheClearIsTakenOverOnce) {
    preferences.SetText("current_user_vo_wechatid", "old");
    store.InitUserData();
    EXPECT_EQ(DEFINE::wechat_id.Get(), "old");
    EXPECT_FALSE(preferences.Has("current_user_vo_wechatid"));
    DEFINE::wechat_id = "";
    store.InitUserData();
    EXPECT_EQ(DEFINE::wechat_id.Get(), "old");
}

TEST_F(UserDBManagerTest, RewardsWaitForAWeekAtMost) {
    S2C_MGVEAllServerRewards rewards;
    EXPECT_FALSE(store.LoadMGveRankReward(rewards));
    store.SaveMGveRankReward({.rank = 5});
    EXPECT_TRUE(store.LoadMGveRankReward(rewards));
    EXPECT_EQ(rewards.rank, 5);
    now += 7 * 24 * 3'600'000;
    EXPECT_FALSE(store.LoadMGveRankReward(rewards));
    EXPECT_EQ(rewards.rank, 0);
}

TEST_F(UserDBManagerTest, UnknownServersHaveNoName) {
    Store<UserCurrentDBVO>().all_servers = {{.server_id = 2, .name = "East"}};
    EXPECT_EQ(store.GetServerName(2), "East");
    EXPECT_EQ(store.GetServerName(3), "");
    EXPECT_EQ(store.GetLoggedServerInfo(2).server_id, 0);
}

class BattleReadyTest : public StoreTest {};

TEST_F(BattleReadyTest, HeroesOfAStoryComeBackInItsLevelAndLaterOnes) {
    const BattleReadyManager& ready = BattleReadyManager::Instance();
    const TrainHeroBattleVO hero{.hero_config_id = 1201, .hero_star = 3, .ditai_index = 7, .equips = {5, 6}};
    ready.SaveStoryBattleHeros({.heros = {hero}, .battle_level = 12}, 812);
    for (const bool is_on_disk : {false, true}) {
        EXPECT_TRUE(!is_on_disk || tolvi::SaveQueue::Instance().Finish());
        EXPECT_EQ(ready.GetStoryBattleHeros(12, 812), std::vector{hero});
        EXPECT_EQ(ready.GetStoryBattleHeros(13, 812), std::vector{hero});
        EXPECT_TRUE(ready.GetStoryBattleHeros(11, 812).empty());
        EXPECT_TRUE(ready.GetStoryBattleHeros(12, 813).empty());
    }
    EXPECT_EQ(
        tolvi::FileSystem::ReadEncryptionDB("STORY_BATTLE_HEROS_KEY812"),
        R"({"heros":[{"hero_config_id":1201,"hero_star":3,"ditai_index":7,"equips":[5,6]}],"battle_level":12})");
}

}  // namespace
}  // namespace game
