#include "app/stores/player/user_current_db_vo.h"

#include "app/stores/people/guild.h"
#include "app/stores/player/energy_and_limits.h"
#include "app/stores/player/held_records.h"
#include "app/stores/store.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "net/udp_net_manager.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

class CurrentUserTest : public StoreTest {
  protected:
    UserCurrentDBVO& user = Store<UserCurrentDBVO>();
    EnergyAndLimits& limits = Store<EnergyAndLimits>();
};

TEST_F(CurrentUserTest, TakesWhatTheServerTells) {
    user.SetData({.session_id = 812,
                  .name = "Lin",
                  .image = {.imageurl = "a.png"},
                  .level = 5,
                  .peerage_info = {3, 40}});
    EXPECT_EQ(user.icon, "a.png");
    EXPECT_EQ(user.noble_level, 3);
    EXPECT_EQ(user.prelevel, 5);

    Store<Guild>().guild_info.SetMemberDetail(
        {{.session_id = 1, .name = "Ann"}, {.session_id = 812, .name = "Lin"}});
    user.UpdateData({.session_id = 812, .name = "Lina", .level = 6, .peerage_info = {4, 0}});
    EXPECT_EQ(user.prelevel, 5);
    EXPECT_EQ(user.noble_level, 4);
    EXPECT_EQ(Store<Guild>().guild_info.members[0].name, "Ann");
    EXPECT_EQ(Store<Guild>().guild_info.members[1].name, "Lina");
}

TEST_F(CurrentUserTest, HasLimitsWithAndWithoutSettings) {
    user.SetData({});
    EXPECT_EQ(user.energy_recovery_time, 360'000);
    EXPECT_EQ(user.energy_recovery_value, 1);
    EXPECT_EQ(user.energy_max, 180);
    EXPECT_EQ(user.story_stamina_id, 100853);
    EXPECT_EQ(user.gve_select_guide_chapter, -1);
    EXPECT_EQ(user.vip_defaultShow_level, 10);
    EXPECT_TRUE(limits.antiAgelist.empty());

    Settings({{SYSTEMCONFIG_ID::ENERGY_RECOVERY, 0, {5, 2}},
              {SYSTEMCONFIG_ID::VIP_DEFAULTSHOW_LEVEL, 8, {3}},
              {SYSTEMCONFIG_ID::ANTIINDULGE_LIMIT8, 8, {0, 0}},
              {SYSTEMCONFIG_ID::ANTIINDULGE_LIMIT18, 18, {400, 100}}});
    user.SetData({});
    EXPECT_EQ(user.energy_recovery_time, 300'000);
    EXPECT_EQ(user.energy_recovery_value, 2);
    EXPECT_EQ(user.vip_isShowLimitLevel, 3);
    EXPECT_EQ(limits.antiAgelist.size(), 1u);  // up to the missing one
}

TEST_F(CurrentUserTest, OldPlayersNeedNoTutorial) {
    TutorialMainConfigVO config;
    config.creattime = {2020, 1, 1, 0, 0, 0};
    config.groupid = {0, 3};
    Load<TutorialMainConfigManager>(config);
    constexpr int64_t in_2021 = 1'610'000'000'000;
    constexpr int64_t in_2019 = 1'560'000'000'000;
    user.SetData({.create_time = in_2021});
    EXPECT_FALSE(user.isGveOldPlayer);
    EXPECT_TRUE(sent.empty());
    user.SetData({.session_id = 812, .tutorial_steps = {1, 7}, .create_time = in_2019});
    EXPECT_TRUE(user.isGveOldPlayer);
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].data.Get<C2S_UpdateTutorial>().tutorial_steps, (std::vector{9, 7}));
    user.UpdateData({.tutorial_steps = {9, 7}, .create_time = in_2019});
    EXPECT_EQ(sent.size(), 1u);
    Load<TutorialMainConfigManager>(TutorialMainConfigVO());
}

class EnergyTest : public CurrentUserTest {};

TEST_F(EnergyTest, GrowsWithNobleLevels) {
    ShopConfigVO shop;
    for (const int32_t purchases : {0, 2, 2, 5}) {
        MoneyRewardVO& level = shop.money_reward.Add();
        level.level = static_cast<int32_t>(shop.money_reward.Count());
        level.privileges = {{13, 10 * level.level}, {14, purchases}};
    }
    Load<ShopConfigManager>(shop);
    const std::vector<int32_t> next_level = {2, 2, 4, 4, -1};
    for (int32_t level = 0; level <= 4; ++level) {
        user.noble_level = level;
        EXPECT_EQ(limits.GetNoblelevelByBuyEnergyCountUp(), next_level[static_cast<size_t>(level)]) << level;
    }
    user.energy_max = 180;
    EXPECT_EQ(limits.GetMaxEnergy(), 220);
    limits.SendBuyEnergy();
    EXPECT_EQ(sent[0].type, 1941);
    EXPECT_EQ(sent[0].data.Get<C2S_BuyItmes>().buy_count, 1);
}

TEST_F(EnergyTest, MinorsMaySpendOnlySoMuch) {
    limits.antiAgelist = {{.age = 16, .money_everylimit = 200, .money_onelimit = 50},
                          {.age = 18, .money_everylimit = 400, .money_onelimit = 100}};
    Store<HeldRecords>().loginfinishInfo.recharged_money = 180;
    user.trueage = 15;
    EXPECT_FALSE(limits.IsShowAntiIndulgeTip(20));
    EXPECT_TRUE(limits.IsShowAntiIndulgeTip(30));
    user.trueage = 16;
    EXPECT_FALSE(limits.IsShowAntiIndulgeTip(100));
    EXPECT_TRUE(limits.IsShowAntiIndulgeTip(101));
    user.trueage = 18;
    EXPECT_FALSE(limits.IsShowAntiIndulgeTip(100'000));
}

TEST_F(EnergyTest, PlayersIdleInRooms) {
    Settings({{SYSTEMCONFIG_ID::ROOM_PLAYER_NOSTART_TIME, 99}});
    limits.SetNoControlMaxTime();
    UDPNetManager::Instance().SetLastSendMessageTime(now);
    now += 14'999;
    EXPECT_FALSE(limits.IsPlayerNoOperate());
    now += 1;
    EXPECT_TRUE(limits.IsPlayerNoOperate());
    EXPECT_FALSE(limits.IsLeaderNoOperate());
    now += 585'000;
    EXPECT_TRUE(limits.IsLeaderNoOperate());

    Settings(
        {{SYSTEMCONFIG_ID::ROOM_PLAYER_NOSTART_TIME, 99}, {SYSTEMCONFIG_ID::LEADER_NOCONTROL_MAXTIME, 50}});
    limits.SetNoControlMaxTime();
    EXPECT_EQ(limits.playerNoOperateMaxTime, 99'000);
    EXPECT_EQ(limits.leaderNoOperateMaxTime, 50'000);
}

}  // namespace
}  // namespace game
