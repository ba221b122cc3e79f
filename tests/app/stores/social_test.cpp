#include "app/stores/people/friends.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/invitations.h"
#include "app/stores/people/people_events.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/store.h"
#include "app/stores/store_row.h"
#include "config/managers/levels/level_campaign_config_managers.h"
#include "net/messages/mgve_records.h"
#include "tests/app/stores/store_test.h"

namespace game {
namespace {

class InvitationsTest : public StoreTest {
  protected:
    Invitations& store = Store<Invitations>();
};

TEST_F(InvitationsTest, AreRefusedAfterTenSeconds) {
    Heard changes(EVENT_DEFINE::INVITATION_REFRESH_JOINROOM_DATA);
    store.UpdateInviteMGveList({.room_info = {.room_id = 5}, .invite_session_id = 30});
    EXPECT_EQ(store.inviteAllList[0].end_time, now + 10'000);
    now += 9'999;
    EXPECT_FALSE(store.ClearInviteTimeOut());
    now += 1;
    store.UpdateInvitePvpList({.room_id = 6, .invate_session_id = 31});
    EXPECT_EQ(changes.count, 2);
    ASSERT_EQ(store.inviteAllList.size(), 1u);
    EXPECT_TRUE(store.inviteMGveDict.Empty());
    ASSERT_EQ(sent.size(), 1u);
    EXPECT_EQ(sent[0].type, 1629);
    EXPECT_EQ(sent[0].data.Get<C2S_RefuseInviteJoinRoom>(), (C2S_RefuseInviteJoinRoom{5, 30}));

    now += 10'000;
    store.UpdateInviteBSYZList({.room_info = {.room_id = 7}, .invite_session_id = 32});
    EXPECT_EQ(sent[1].type, 183);
    EXPECT_EQ(sent[1].data.Get<C2S_PVPRefuseInviteJoinRoom>(), (C2S_PVPRefuseInviteJoinRoom{6, 31}));
    now += 10'000;
    EXPECT_TRUE(store.ClearInviteTimeOut());
    EXPECT_EQ(sent[2].type, 128);
}

TEST_F(InvitationsTest, WhoeverInvitesAgainHearsNoAnswerToTheFirstTime) {
    const S2C_InviteFriendJoinRoom invitation{.room_info = {.room_id = 5}, .invite_session_id = 30};
    store.UpdateInviteGveList(invitation);
    now += 60'000;  // nobody has looked at it: he is in a lesson
    store.UpdateInviteGveList(invitation);
    EXPECT_TRUE(sent.empty());
    EXPECT_EQ(store.inviteAllList.size(), 1u);
    EXPECT_EQ(store.inviteGveDict.Count(), 1u);
}

TEST_F(InvitationsTest, MayComeAtOnce) {
    for (const int32_t room : {5, 6}) store.UpdateInvitePvpList({.room_id = room, .invate_session_id = 30});
    store.ClearInviteList(INVITE_TYPE::PVP, 5, 30);
    ASSERT_EQ(store.inviteAllList.size(), 1u);
    EXPECT_EQ(store.invitePvpDict.At(store.inviteAllList[0].start_time).room_id, 6);
    store.UpdateInviteMGveList({.room_info = {.room_id = 7}, .invite_session_id = 31});
    EXPECT_NE(store.inviteAllList[0].start_time, store.inviteAllList[1].start_time) << "of another kind";
}

// More than anybody could read.
TEST_F(InvitationsTest, AFloodOfThemTakesNoRoom) {
    for (int32_t room = 1; room <= 1000; ++room)
        store.UpdateInvitePvpList({.room_id = room, .invate_session_id = 30});
    EXPECT_LE(store.inviteAllList.size(), 100u);
    EXPECT_EQ(store.invitePvpDict.Count(), store.inviteAllList.size());
}

TEST_F(InvitationsTest, EachKindIsTakenOutOfItsOwnMap) {
    store.UpdateInviteGveList({.room_info = {.room_id = 1}, .invite_session_id = 30});
    store.UpdateInviteMGveList({.room_info = {.room_id = 1}, .invite_session_id = 30});
    store.UpdateInvitePvpList({.room_id = 1, .invate_session_id = 30});
    store.UpdateInviteTowerTeamList({.room_info = {.room_id = 1}, .session_id = 30});
    store.UpdateInviteTowerBattleList({.room_info = {.room_id = 1}, .session_id = 30});
    store.UpdateInviteEndlessList({.room_info = {.room_id = 1}, .invite_session_id = 30});
    store.UpdateInviteBSYZList({.room_info = {.room_id = 1}, .invite_session_id = 30});
    store.UpdateInviteRaidList({.room_info = {.room_id = 1}, .invite_session_id = 30});
    store.UpdateInviteYLQYList({.room_info = {.room_id = 1}, .invite_session_id = 30});
    const auto count = [&] {
        return std::vector{store.inviteGveDict.Count(),         store.inviteMGveDict.Count(),
                           store.invitePvpDict.Count(),         store.inviteTowerDict.Count(),
                           store.inviteTowerBattleDict.Count(), store.inviteEndlessDict.Count(),
                           store.inviteBSYZDict.Count(),        store.inviteRaidDict.Count(),
                           store.inviteYLQYDict.Count()};
    };
    std::vector<size_t> expected(9, 1);
    for (int type = 0; type < 9; ++type) {
        EXPECT_EQ(store.inviteAllList.size(), 9u - static_cast<size_t>(type));
        EXPECT_EQ(count(), expected);
        store.ClearInviteList(static_cast<INVITE_TYPE>(type), 1, 31);  // somebody else's
        store.ClearInviteList(static_cast<INVITE_TYPE>(type), 1, 30);
        expected[static_cast<size_t>(type)] = 0;
    }
    EXPECT_EQ(count(), expected);
    EXPECT_TRUE(sent.empty());
}

TEST_F(InvitationsTest, ToThePrologueAreForThoseWhoPlayIt) {
    LevelCampaignConfigVO campaign;
    LevelInfo& level = campaign.level_info.Add();
    level.level = 3;
    level.hall_type = 5;
    Load<LevelCampaignConfigManager>(campaign);
    const S2C_InviteFriendJoinRoom invitation{.room_info = {.room_id = 5, .level = 3}};
    Heard changes(EVENT_DEFINE::INVITATION_REFRESH_JOINROOM_DATA);
    store.UpdateInviteGveList(invitation);
    EXPECT_EQ(changes.count, 0);
    Store<CampaignProgress>().IsOpenSpecialChannel = true;
    Store<UserCurrentDBVO>().prologue_chapterDic[1] = {};
    Store<UserCurrentDBVO>().prologueLevelEndID = 3;
    store.UpdateInviteGveList(invitation);
    EXPECT_EQ(changes.count, 1);
}

class FriendsTest : public StoreTest {
  protected:
    Friends& store = Store<Friends>();
};

TEST_F(FriendsTest, AreSortedAndEndTheirApplications) {
    store.UpdateFriendApplyList({.session_id = 20});
    store.UpdateFriendApplyList({.session_id = 20});
    store.UpdateFriendApplyList({.session_id = 40});
    EXPECT_EQ(store.friendApplyList.size(), 2u);

    store.SetFriends({.friend_list = {{.pannel = {.session_id = 30}, .state = 2},
                                      {.pannel = {.session_id = 10}, .state = 1},
                                      {.pannel = {.session_id = 20}, .state = 2}}});
    std::vector<int32_t> order;
    for (const S2C_FriendVO& one : store.GetFriends()) order.push_back(one.pannel.session_id);
    EXPECT_EQ(order, (std::vector{20, 30, 10}));
    store.ClearFriendApplyByFriendList();
    ASSERT_EQ(store.friendApplyList.size(), 1u);
    store.UpdateFriendApplyList({.session_id = 10});
    EXPECT_EQ(store.friendApplyList.size(), 1u);
    store.ClearFriendApplyBySessionid(40);
    EXPECT_TRUE(store.friendApplyList.empty());
    store.UpdateFriendApplyList({.session_id = 50});
    store.AddBlackList({.friend_list = {{.pannel = {.session_id = 50}}}});
    EXPECT_TRUE(store.friendApplyList.empty());
}

class GuildTest : public StoreTest {
  protected:
    Guild& store = Store<Guild>();
};

TEST_F(GuildTest, KnowsThePlayersPlace) {
    EXPECT_FALSE(store.HasGuild());
    store.SetGuild({.joined = true, .guild_info = {.guild_id = 4, .leader_id = 30}});
    EXPECT_TRUE(store.HasGuild());
    EXPECT_FALSE(store.IsLeader());
    EXPECT_EQ(store.GetMyTitle(), 3);
    EXPECT_TRUE(store.guild_info.CanUpdateMemberDetails());
    store.guild_info.SetMemberDetail(
        {{.session_id = 30, .title = 1, .online = 1}, {.session_id = 812, .title = 2}});
    EXPECT_FALSE(store.guild_info.CanUpdateMemberDetails());
    EXPECT_TRUE(store.IsElder());
    EXPECT_EQ(store.GetLeader()->session_id, 30);
    EXPECT_EQ(store.GetOnlineNum(), 1);
    EXPECT_EQ(store.guild_info.member_size, 2);

    store.SetRedPackList({.infos = {{.id = "a"}}});
    store.SetGuild({.joined = false, .guild_info = {.guild_id = 9}});
    EXPECT_FALSE(store.HasGuild());
    EXPECT_TRUE(store.guild_RedPackList.empty());
}

TEST_F(GuildTest, CountsRedPacketsThatCanBeTaken) {
    const S2C_RedPacketSimpleInfo open{.id = "a", .state = 1, .expire_time = now + 1};
    const auto can_get = [&](const S2C_RedPacketSimpleInfo& packet) {
        store.RefreshRadPackInfo({.simple_info = packet});
        EXPECT_EQ(store.guild_RedPackList.size(), 1u);
        return store.isHasRedPack_CanGet();
    };
    EXPECT_TRUE(can_get(open));
    S2C_RedPacketSimpleInfo packet = open;
    packet.state = 2;
    EXPECT_FALSE(can_get(packet));
    packet = open;
    packet.expire_time = now;
    EXPECT_FALSE(can_get(packet));
    packet = open;
    packet.exclusive = true;
    EXPECT_FALSE(can_get(packet));
    packet.is_exclusive_target_player = true;
    EXPECT_TRUE(can_get(packet));
}

TEST_F(GuildTest, AddsDamage) {
    EXPECT_EQ(store.GuildAddonDamage(), 0);
    Settings({{SYSTEMCONFIG_ID::GUILD_ADDITION, 1550}});
    EXPECT_EQ(store.GuildAddonDamage(), 15);
}

}  // namespace
}  // namespace game
