// A guild, from its founding to its end, through the guild's window and the local server, and every trouble
// on the way.
#include "tests/app/road/guild_road.h"

#include <functional>
#include <string>

#include "app/states/state_events.h"
#include "app/stores/belongings/backpack.h"
#include "app/stores/progress/campaign_progress.h"
#include "net/messages/guild.h"
#include "ui/ranks/rank_ui.h"

namespace game {
namespace {

constexpr int64_t price = 500;
constexpr int32_t first_signature = 300;  // coins, of the day and of the week
constexpr int64_t silver_of_week = 600;

TEST_F(GuildRoadTest, TwoClientsFromFoundingToDissolving) {
    OpenWindow();
    Found(false);
    EXPECT_EQ(SilverOnServer(), 100'000 - price);
    Guest ben(Servers(), "ben of the guild");
    const auto is = [&](GuildTitle title) { return [&ben, title] { return AgreedTitle(ben) == title; }; };
    ben.Ask(C2S_MESSAGE_TYPE::GUILD_APPLY_JOIN_GUILD, {.guild_id = AgreedGuild()});
    ASSERT_TRUE(Go([&] { Accept(ben); }, is(GuildTitle::Member)));

    // The guild changes hands, and comes back.
    ASSERT_TRUE(
        Go([&] { ChooseTitle(ben, &GuildManageMember_V2::toggle_be_leader); }, is(GuildTitle::Leader)));
    EXPECT_FALSE(Store<Guild>().IsLeader());
    ben.Ask(C2S_MESSAGE_TYPE::GUILD_CHANGE_MEMBER_LEVEL,
            {.guild_id = AgreedGuild(), .player_session_id = Store<UserCurrentDBVO>().user_id, .level = 1});
    ASSERT_TRUE(Await(is(GuildTitle::Member)));

    ASSERT_TRUE(Go([&] { Expel(ben); }, is(GuildTitle::None)));
    EXPECT_TRUE(
        Go([&] { AskToLeave(); }, [] { return AgreedGuild() == 0 && Window().join_guild_UI3.Active(); }));

    // It's too soon for another one. When he reads so, the list stands there anew.
    const GuildJoin_V3& lists = *Window().join_guild_UI3;
    Type(lists.input_guild_id, "长夜灯");
    TouchSoon(lists.btn_find_guild_by_id);
    const auto found = [&] {
        return RowIn<GuildItem>(lists.findResultUI->Object(),
                                [](const GuildItem& row) { return row.btn_join->Visible(); });
    };
    ASSERT_TRUE(Await([&] { return found() != nullptr; }));
    TouchSoon(found()->btn_join);
    ASSERT_TRUE(Await([] { return !Message().empty(); }));
    EXPECT_FALSE(lists.findResultUI.Active());
    EXPECT_TRUE(lists.Visible());
}

TEST_F(GuildRoadTest, ComesBackToThePageThatHeHasLeft) {
    OpenWindow();
    WriteForm();
    TouchSoon(Window().create_guild_UI3->btn_creat_guild);
    ASSERT_TRUE(Await([] { return Main().Visible() && AgreedGuild() > 0; }));
    // What tells where to get something leads to another page of the window that it lies over.
    for (const GUILD_PAGE page : {GUILD_PAGE::SHOP, GUILD_PAGE::MAIN}) {
        EVENT_DEFINE::SET_GAME_STATE_PARAM.Raise("GAME_STATE_GUILD", static_cast<int32_t>(page));
        EXPECT_EQ(Main().current_page, page);
    }
    TouchSoon(Main().btn_guildrank);
    TouchSoon(Main().guild_rank_UI->gorank_button);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_RANK"); }));
    TouchSoon(HallScreens::Held<RankUI>()->btn_close);
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_GUILD"); }));
    EXPECT_EQ(Main().current_page, GUILD_PAGE::RANK);
    WaitForNextTap();  // the buttons lie over each other
    TouchSoon(Main().close_button);
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));

    // Whoever has gone from there to somebody's home and into the hall doesn't come back to his guild.
    Store<CampaignProgress>().isGuildToRank = true;
    EVENT_DEFINE::SET_GAME_STATE.Raise("GAME_STATE_RANK");
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_RANK"); }));
    WaitForNextTap();
    TouchSoon(HallScreens::Held<RankUI>()->btn_close);
    EXPECT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
}

// ---- troubles

class TroubledGuildRoadTest : public GuildRoadTest, public testing::WithParamInterface<TroubledStep> {};

// Whatever happens to the first request, he presses again where he can, and both sides know the same.
TEST_P(TroubledGuildRoadTest, LeavesBothSidesInAgreement) {
    const int32_t request = GetParam().request;
    OpenWindow();
    const bool founds = request == C2S_MESSAGE_TYPE::GUILD_CREAT_GUILD.id;
    const bool joins = request == C2S_MESSAGE_TYPE::GUILD_APPLY_JOIN_GUILD.id;
    const bool leaves = request == C2S_MESSAGE_TYPE::GUILD_QUIT_GUILD.id;
    if (founds) WriteForm();
    if (!joins && !founds) Found(false);  // whoever comes in would have to leave first
    const auto open_guild = [](const GuildItem& row) {
        return row.btn_join.Active() && row.guild_name->Value() == "长夜灯";
    };
    const auto step = [&] {
        if (leaves) return AskToLeave();
        if (joins) {
            const auto* row = RowIn<GuildItem>(Window().join_guild_UI3->Object(), open_guild);
            return TryTouch(row ? row->btn_join : Widget<Button>());
        }
        if (founds && !Window().create_guild_UI3.Active()) WriteForm();
        TryTouch(founds ? Window().create_guild_UI3->btn_creat_guild : Main().btn_signin);
    };
    const auto is_done = [&] {
        if (leaves) return AgreedGuild() == 0 && Window().join_guild_UI3.Active();
        if (AgreedGuild() <= 0 || !Main().Visible()) return false;
        return founds || joins || Store<Guild>().guild_info.signed_;
    };

    GoInTrouble(GetParam(), C2S_MESSAGE_TYPE::GUILD_GET_GUILD_INFORMATION.id, step);
    EXPECT_TRUE(Await(is_done));
    const bool signs = !founds && !joins && !leaves;
    if (!joins) {
        EXPECT_EQ(SilverOnServer(), 100'000 - price + (signs ? silver_of_week : 0)) << "once";
    }
    if (signs) {
        EXPECT_TRUE(Await([] {
            return Store<Backpack>().GetItemNumByConfigyID(GuildInfo_V3::guild_coin) == first_signature;
        }));
    }
}
constexpr int32_t found = C2S_MESSAGE_TYPE::GUILD_CREAT_GUILD.id;
constexpr int32_t join = C2S_MESSAGE_TYPE::GUILD_APPLY_JOIN_GUILD.id;
constexpr int32_t sign = C2S_MESSAGE_TYPE::GUILD_SIGNIN.id;
constexpr int32_t leave = C2S_MESSAGE_TYPE::GUILD_QUIT_GUILD.id;
INSTANTIATE_TEST_SUITE_P(
    When, TroubledGuildRoadTest,
    TroublesIn({{"Founding", found}, {"Joining", join}, {"Signing", sign}, {"Leaving", leave}}), NameOfStep);

// ---- what the leader does about others

class TroubledMembersRoadTest : public GuildRoadTest, public testing::WithParamInterface<TroubledStep> {};

TEST_P(TroubledMembersRoadTest, LeavesBothSidesInAgreement) {
    const int32_t request = GetParam().request;
    const bool accepts = request == C2S_MESSAGE_TYPE::GUILD_MANAGE_GUILD_JOIN_APPLY.id;
    const bool expels = request == C2S_MESSAGE_TYPE::GUILD_KICK_OUT_OF_GUILD.id;
    OpenWindow();
    Found(!accepts);
    Guest ben(Servers(), "ben of the guild");
    ben.Ask(C2S_MESSAGE_TYPE::GUILD_APPLY_JOIN_GUILD, {.guild_id = AgreedGuild()});
    const auto step = [&] {
        if (accepts) return Accept(ben);
        expels ? Expel(ben) : ChooseTitle(ben, &GuildManageMember_V2::toggle_be_elder);
    };
    const GuildTitle wanted = accepts ? GuildTitle::Member : expels ? GuildTitle::None : GuildTitle::Elder;

    GoInTrouble(GetParam(), C2S_MESSAGE_TYPE::GUILD_MEMBERS.id, step);
    EXPECT_TRUE(Await([&] { return AgreedTitle(ben) == wanted; }));
}
constexpr int32_t accept = C2S_MESSAGE_TYPE::GUILD_MANAGE_GUILD_JOIN_APPLY.id;
constexpr int32_t promote = C2S_MESSAGE_TYPE::GUILD_CHANGE_MEMBER_LEVEL.id;
constexpr int32_t expel = C2S_MESSAGE_TYPE::GUILD_KICK_OUT_OF_GUILD.id;
INSTANTIATE_TEST_SUITE_P(When, TroubledMembersRoadTest,
                         TroublesIn({{"Accepting", accept}, {"Promoting", promote}, {"Expelling", expel}}),
                         NameOfStep);

// The request doesn't say which step it's for.
class TroubledGuildRoomRoadTest : public GuildRoadTest, public testing::WithParamInterface<TroubledStep> {};

TEST_P(TroubledGuildRoomRoadTest, IsBoughtOnce) {
    OpenWindow();
    Found(false);
    GoInTrouble(GetParam(), C2S_MESSAGE_TYPE::GUILD_MEMBERS.id, [&] { BuyRoom(); });
    EXPECT_TRUE(Await([] { return Store<Guild>().guild_info.expanded_times == 1; }));
    const Guilds all = Servers().GetPlayers().Find(guilds);
    EXPECT_EQ(all.Of(Store<UserCurrentDBVO>().user_id)->info.expanded_times, 1);
}
INSTANTIATE_TEST_SUITE_P(When, TroubledGuildRoomRoadTest,
                         TroublesIn({{"Buying", C2S_MESSAGE_TYPE::GUILD_MEMBER_EXPAND.id}}), NameOfStep);

}  // namespace
}  // namespace game
