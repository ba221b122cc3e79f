#include <gmock/gmock.h>

#include "app/chat/chat_events.h"
#include "app/services/red_dot_manager.h"
#include "app/states/state_events.h"
#include "app/stores/people/guild.h"
#include "app/stores/people/people_events.h"
#include "app/text/text_of.h"
#include "app/trials/hear.h"
#include "net/messages/guild.h"
#include "tests/ui/lists/fresh_rows.h"
#include "tests/ui/seen_rows.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/guild/guild_events.h"
#include "ui/guild/guild_news.h"
#include "ui/guild/guild_ui.h"
#include "ui/guild/red_packets/red_packet_popup.h"

namespace game {
namespace {

using testing::ElementsAre;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t self = 812, somebody = 90001;
using enum REDPACK_STATE;

class RedPacketsTest : public ScreenTest {
  protected:
    RedPacketsTest() {
        LoadScene("main");
        for (const Feature* feature : Features())
            RegisterHandlers(UDPNetManager::Instance(), feature->handlers, owner_);
        UserDBManager::Instance().is_init_main_ui_control = true;  // no tutorial runs
        Store<UserCurrentDBVO>().trueage = 30;
        Store<Guild>().SetGuild({.joined = true, .guild_info = {.guild_id = 5, .guild_name = "夜灯"}});
        HaveMembers(12);
    }
    static void HaveMembers(int32_t count) {
        std::vector<S2C_GuildMember> members = {{.session_id = self}};
        while (std::ssize(members) < count)
            members.push_back({.session_id = somebody + static_cast<int32_t>(members.size())});
        Store<Guild>().guild_info.SetMemberDetail(members);
    }
    static S2C_RedPacketSimpleInfo Packet(const std::string& id, REDPACK_STATE state = CANGET,
                                          int64_t left = 60'000) {
        return {.id = id,
                .config_id = 1,
                .name = "ben",
                .session_id = somebody,
                .state = static_cast<int32_t>(state),
                .expire_time = now + left,
                .total_count = 5};
    }
    // The chat tells of one, and the server lists them all.
    void Announce(const std::vector<S2C_RedPacketSimpleInfo>& packets) {
        EVENT_DEFINE::GUILD_NEW_REDPACK.Raise(packets.back().id);
        game::Hear(answer::RED_PACKET_LIST, {.infos = packets});
        Frames();
    }
    void Frames(int count = 4) {
        for (int frame = 0; frame < count; ++frame) runtime.Frame();
    }
    static Widget<GuildRedPackPopUI> Popup() { return HallScreens::Held<GuildRedPackPopUI>(); }
    static const RedPackPopOpenUI& Opened() { return *Popup()->openUI; }
    int64_t Asked(int32_t request) {
        const auto count = std::ranges::count(sent, request);
        sent.clear();
        return count;
    }
    void Touch(const Widget<Button>& button) {
        WaitForNextTap();
        Press(button);
    }
    void OpenGuild(GUILD_PAGE page = GUILD_PAGE::MAIN) {
        HallScreens::Open<GuildUI_V3>([page](GuildUI_V3& window) { window.Open(true, page); });
        ASSERT_TRUE(Wait([] { return HallScreens::Held<GuildUI_V3>().Active(); }));
    }
    void OpenTab(REDPACK_PAGE page) {
        ASSERT_NO_FATAL_FAILURE(OpenGuild(GUILD_PAGE::REDPACK));
        Tab().SetPage(page);
        Frames();
    }
    static GuildRedPackUI& Tab() { return *HallScreens::Held<GuildUI_V3>()->guild_main_UI3->guild_redpackUI; }
    static RedPackSendPopUI& Form() { return *Tab().sendPopUI; }
    std::string Tip() {
        Frames(1);
        const Text* label = RowIn<Text>(MainSceneCanvasUI::Instance()->tipUI->Object());
        return label ? label->Value() : "";
    }
    // What the dialog says, which he closes.
    static std::string Told() {
        const Widget<ErrorUI>& dialog = MainSceneCanvasUI::Instance()->error_ui;
        const std::string text = dialog.Active() ? dialog->desc_text->Value() : "";
        dialog->Close();
        return text;
    }

  private:
    struct Owner : engine::Referable {
    } owner_;
};

// ---- the moment

TEST_F(RedPacketsTest, ComesOverTheGuildIsOpenedAndLeadsToTheNext) {
    Announce({Packet("early")});
    EXPECT_FALSE(Popup().Active()) << "nobody is disturbed in the hall";
    ASSERT_NO_FATAL_FAILURE(OpenGuild());
    Announce({Packet("late", CANGET, 90'000), Packet("soon", CANGET, 50'000), Packet("gone", CANGET, -1),
              Packet("mine", SELF_RECEIVED)});
    ASSERT_TRUE(Wait([] { return Popup().Active(); }));
    const RedPackPopListUI& list = *Popup()->listUI;
    EXPECT_EQ(list.Current(), "soon");
    EXPECT_EQ(RowsIn<GuildRedPackSmallItem>(list.smallAdapter->Object()).size(), 2u);
    sent.clear();
    Touch(list.btn_open);
    EXPECT_THAT(sent, ElementsAre(ask::RED_PACKET_RECEIVE.id));
    S2C_RedPacketInfo info{.simple_info = Packet("soon", SELF_RECEIVED),
                           .receive_infos = {{.name = "me", .session_id = self, .ingot_count = 77}}};
    game::Hear(answer::RED_PACKET_RECEIVE, info);
    EXPECT_TRUE(Popup()->IsPage(REDPACKPOP_PAGE::LIST)) << "it's being opened";
    Announce({Packet("soon", SELF_RECEIVED), Packet("late"), Packet("newest")});
    ASSERT_TRUE(Wait([] { return Popup()->IsPage(REDPACKPOP_PAGE::OPEN); })) << "whatever comes meanwhile";
    EXPECT_EQ(Opened().diamondnum_text->Value(), "77");
    EXPECT_EQ(Opened().title_text->Value(), TextOf("SYSTEM_TIPS_745"));
    Announce({Packet("late"), Packet("newest"), Packet("still newer")});
    EXPECT_TRUE(Popup()->IsPage(REDPACKPOP_PAGE::OPEN)) << "he is reading it";
    Touch(Popup()->btn_close);
    EXPECT_TRUE(Popup()->IsPage(REDPACKPOP_PAGE::LIST)) << "there are more";
    Touch(Popup()->btn_close);
    EXPECT_FALSE(Popup().Active());
}

TEST_F(RedPacketsTest, TheGuildKnowsOfThoseThatWait) {
    ASSERT_NO_FATAL_FAILURE(OpenGuild());
    int fresh = 0, plain = 0;
    Hear(EVENT_DEFINE::GUILD_REDPACK_REFRESH_NEW, Callback<void()>([&] { ++fresh; }));
    Hear(EVENT_DEFINE::GUILD_REDPACK_REFRESH, Callback<void()>([&] { ++plain; }));
    EVENT_DEFINE::GUILD_NEW_REDPACK.Raise("a");
    Announce({Packet("a"), Packet("b")});
    EXPECT_EQ(fresh, 1) << "of two that were announced";
    const SceneObject& mark = *HallScreens::Held<GuildUI_V3>()->guild_main_UI3->red_point;
    EXPECT_TRUE(mark.Active());
    int looks = 0;  // at what is marked, also in the hall
    Hear(EVENT_DEFINE::UPDATE_REDDOT, Callback<void()>([&] { ++looks; }));
    game::Hear(answer::RED_PACKET_LIST, {});
    EXPECT_EQ(looks, 1);
    EXPECT_EQ(fresh, 1);
    EXPECT_EQ(plain, 1);
    EXPECT_FALSE(mark.Active());
    sent.clear();
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_EQ(Asked(ask::RED_PACKET_LIST), 1) << "others may have been sent meanwhile";
}

TEST_F(RedPacketsTest, WhatCameWhileHeWasAwayIsMarkedUntilItIsEmpty) {
    sent.clear();
    for (const int64_t times : {1, 0}) {
        EVENT_DEFINE::UPDATE_GUILD_INFO.Raise();
        EXPECT_EQ(Asked(ask::RED_PACKET_LIST), times) << "once";
        game::Hear(answer::RED_PACKET_LIST, {.infos = {Packet("a")}});
    }
    EXPECT_TRUE(GuildNews::HasRedPacket());
    EXPECT_FALSE(Popup().Active()) << "it's no news";
    game::Hear(answer::RED_PACKET_STATE, {.infos = {{.id = "a", .state = static_cast<int32_t>(FINISH)}}});
    EXPECT_FALSE(GuildNews::HasRedPacket()) << "others were faster, as the chat has heard";
    sent.clear();
    EVENT_DEFINE::RECONNECT_SUCCESS.Raise();
    EXPECT_EQ(Asked(ask::RED_PACKET_LIST), 1) << "the chat announces none that came before it was back";
}

TEST_F(RedPacketsTest, OneThatEndsIsOverAtOnce) {
    ASSERT_NO_FATAL_FAILURE(OpenGuild());
    Announce({Packet("a", CANGET, 1000)});
    ASSERT_TRUE(Wait([] { return Popup().Active(); }));
    now += 1001;
    EXPECT_TRUE(Wait([] { return !Popup().Active(); }));
}

TEST_F(RedPacketsTest, WhoOpensOneAtItsEndSeesHisShare) {
    ASSERT_NO_FATAL_FAILURE(OpenGuild());
    const S2C_RedPacketSimpleInfo packet = Packet("a", SELF_RECEIVED, 1000);
    Announce({Packet("a", CANGET, 1000)});
    ASSERT_TRUE(Wait([] { return Popup().Active(); }));
    game::Hear(answer::RED_PACKET_RECEIVE, {.simple_info = packet, .receive_infos = {{.session_id = self}}});
    now += 1001;
    EXPECT_TRUE(Wait([] { return Popup()->IsPage(REDPACKPOP_PAGE::OPEN); }));
}

TEST_F(RedPacketsTest, TellsHowItHasEndedForHim) {
    struct Case {
        const char* name;
        REDPACK_STATE state;
        int32_t received, jade;  // his; -1: he isn't listed
        bool is_for_others;
        const char* outcome;  // a text
        bool may_thank, may_roast;
    };
    for (const Case& one : {Case{"a share", SELF_RECEIVED, 1, 120, false, "SYSTEM_TIPS_745", true, false},
                            {"the last share", SELF_RECEIVED, 5, 120, false, "SYSTEM_TIPS_745", true, false},
                            {"too late", FINISH, 5, -1, false, "SYSTEM_TIPS_746", false, true},
                            {"over", TIMEOUT, 2, -1, false, "SYSTEM_TIPS_788", false, true},
                            {"over, and he was meant", TIMEOUT, 2, 0, false, "SYSTEM_TIPS_788", false, true},
                            {"for others", CANGET, 2, -1, true, "SYSTEM_TIPS_747", false, false},
                            {"still to be had", CANGET, 2, -1, false, "", false, false}}) {
        SCOPED_TRACE(one.name);
        S2C_RedPacketInfo info{.simple_info = Packet("a", one.state)};
        info.simple_info.received_count = one.received;
        info.simple_info.exclusive = one.is_for_others;
        if (one.jade >= 0) info.receive_infos = {{.session_id = self, .ingot_count = one.jade}};
        game::Hear(answer::RED_PACKET_RECEIVE_LIST, info);
        ASSERT_TRUE(Wait([] { return Popup().Active(); }));
        const std::string outcome = *one.outcome ? TextOf(one.outcome) : "";
        EXPECT_EQ(Opened().title_text->Value(), outcome);
        EXPECT_EQ(Opened().btn_send_thank.Active(), one.may_thank);
        EXPECT_EQ(Opened().btn_send_roast.Active(), one.may_roast);
        EXPECT_EQ(Opened().diamond_root.Active(), one.jade > 0);
        EXPECT_TRUE(Opened().input_gob.Active());
        info.tucaoed = true;
        game::Hear(answer::RED_PACKET_TOCAO, info);
        EXPECT_EQ(Opened().thanked.Active(), one.may_thank);
        EXPECT_EQ(Opened().roasted.Active(), one.may_roast);
        EXPECT_FALSE(Opened().btn_send_thank.Active() || Opened().input_gob.Active());
    }
}

// The same message tells who else has opened it.
TEST_F(RedPacketsTest, HisWordsAreSaidWhenTheServerHasTakenThem) {
    S2C_RedPacketInfo info{.simple_info = Packet("a", FINISH)};
    info.simple_info.received_count = 5;
    game::Hear(answer::RED_PACKET_RECEIVE_LIST, info);
    ASSERT_TRUE(Wait([] { return Popup().Active(); }));
    std::string& said = Store<Guild>().tocaoString;
    const auto write = [](const char* words) {
        Opened().input_reply->SetValue(words);
        Opened().btn_send_roast->clicked.Raise();
    };
    write("一");
    game::Hear(answer::RED_PACKET_TOCAO_ERROR, {.error_code = 2372});
    game::Hear(answer::RED_PACKET_TOCAO, info);
    EXPECT_EQ(said, "");
    write("二");
    game::Hear(answer::RED_PACKET_TOCAO, info);
    EXPECT_EQ(std::exchange(said, ""), "二");
    game::Hear(answer::RED_PACKET_TOCAO, info);
    EXPECT_EQ(said, "") << "once";
}

TEST_F(RedPacketsTest, TouchedInTheChatItIsOpenedOrLookedAt) {
    const auto asked = [&](S2C_RedPacketSimpleInfo packet) {
        sent.clear();
        game::Hear(answer::RED_PACKET_SINGLE_INFO, packet);
        return sent;
    };
    EXPECT_THAT(asked(Packet("a")), ElementsAre(ask::RED_PACKET_RECEIVE.id));
    EXPECT_THAT(asked(Packet("a", FINISH)), ElementsAre(ask::RED_PACKET_RECEIVE_LIST.id));
    S2C_RedPacketSimpleInfo for_others = Packet("a");
    for_others.exclusive = true;
    EXPECT_THAT(asked(for_others), ElementsAre());
    EXPECT_EQ(Tip(), TextOf("SYSTEM_TIPS_747"));
}

// ---- who got how much

TEST(RedPacketRecords, TheBestIsKnownWhenNobodyCanTakeMore) {
    using Records = std::vector<S2C_RedPacketReceiveInfo>;
    const auto record = [](int32_t player, int32_t jade) {
        return S2C_RedPacketReceiveInfo{.session_id = player, .ingot_count = jade, .claim_status = jade > 0};
    };
    const auto players = [](const std::vector<RedPackRecordModel>& rows) {
        std::vector<int32_t> players;
        for (const RedPackRecordModel& row : rows)
            players.push_back(row.is_max ? -row.info.session_id : row.info.session_id);
        return players;
    };
    const Records some = {record(1, 10), record(2, 40), record(3, 40)};
    EXPECT_THAT(players(RedPackRecordUI::Sorted(some, 5, false, false)), ElementsAre(1, 2, 3));
    EXPECT_THAT(players(RedPackRecordUI::Sorted(some, 3, false, false)), ElementsAre(-2, 1, 3));
    EXPECT_THAT(players(RedPackRecordUI::Sorted(some, 5, false, true)), ElementsAre(-2, 1, 3));
    EXPECT_THAT(players(RedPackRecordUI::Sorted(some, 3, true, false)), ElementsAre(-2, 3, 1));
    const Records waiting = {record(1, 10), record(2, 0), record(3, 40)};
    EXPECT_THAT(players(RedPackRecordUI::Sorted(waiting, 3, true, false)), ElementsAre(3, 1, 2));
    const Records even = {record(1, 40), record(2, 40)};
    EXPECT_THAT(players(RedPackRecordUI::Sorted(even, 2, false, false)), ElementsAre(-1, 2));
    EXPECT_THAT(players(RedPackRecordUI::Sorted({record(1, 40)}, 1, false, false)), ElementsAre(-1));
    EXPECT_THAT(players(RedPackRecordUI::Sorted({}, 0, false, true)), ElementsAre());
}

// ---- the guild's list

TEST_F(RedPacketsTest, ThoseThatCanBeOpenedComeFirst) {
    S2C_RedPacketSimpleInfo for_others = Packet("for others", CANGET, 1000);
    for_others.exclusive = true;
    Store<Guild>().SetRedPackList(
        {.infos = {Packet("over", TIMEOUT), Packet("all gone", FINISH), Packet("mine", SELF_RECEIVED),
                   for_others, Packet("late", CANGET, 90'000), Packet("soon")}});
    OpenTab(REDPACK_PAGE::ROB);
    const auto& rows = Tab().robUI->robAdapter->Data;
    const auto ids = [&] {
        std::vector<std::string> ids;
        for (const RedPackRobModel& row : *rows) ids.push_back(row.info.id);
        return ids;
    };
    EXPECT_THAT(ids(), ElementsAre("soon", "late", "for others", "mine", "all gone", "over"));
    game::Hear(answer::RED_PACKET_RECEIVE, {.simple_info = Packet("soon", SELF_RECEIVED)});
    EXPECT_EQ(ids().front(), "soon") << "it keeps its place";
    EXPECT_EQ(rows->front().info.state, static_cast<int32_t>(SELF_RECEIVED));
    ASSERT_TRUE(Wait([] { return Popup().Active(); }));
    Popup()->Close();
    Announce({Packet("new")});
    EXPECT_THAT(ids(), ElementsAre("new"));
}

// ---- sending

TEST_F(RedPacketsTest, NeedsAGuildWithSomePlayers) {
    HaveMembers(2);
    OpenTab(REDPACK_PAGE::SEND);
    const auto rows = RowsIn<GuildRedPackSendItem>(Tab().sendUI->Object());
    ASSERT_EQ(rows.size(), 3u);
    Touch(rows[1]->btn_open);
    EXPECT_EQ(Told(), TextOf("SYSTEM_TIPS_753", {"3"}));
    HaveMembers(3);
    Touch(rows[1]->btn_open);
    EXPECT_TRUE(Form().Visible());
    EXPECT_EQ(Form().diamondnum_text->Value(), "600");
}

TEST_F(RedPacketsTest, CountsWhoCanHaveAShare) {
    OpenTab(REDPACK_PAGE::SEND);
    Form().Open(2);  // 5, 10 or 20 equal parts
    Form().playnum_dropdown->SetValue(2);
    EXPECT_EQ(Form().playnum_dropdown->Caption(), "10") << "twelve members";
    EXPECT_EQ(Tip(), TextOf("SYSTEM_TIPS_754"));
    Form().toggle_luck->SetOn(true);
    EXPECT_FALSE(Form().toggle_normal->On() || Form().selectnum_gob.Active());
    for (const auto& [typed, counted] :
         {std::pair("", "3"), {"abc", "3"}, {"1", "3"}, {"-5", "3"}, {"7", "7"}, {"99", "12"}}) {
        Form().input_num->SetValueSilently(typed);
        Form().input_num->ended.Raise(typed);
        EXPECT_EQ(Form().input_num->Value(), counted) << typed;
    }
    Form().toggle_luck->SetOn(false);
    EXPECT_EQ(Form().playnum_dropdown->Caption(), "5") << "from the beginning";
}

TEST_F(RedPacketsTest, IsForAsManyAsThereAreShares) {
    OpenTab(REDPACK_PAGE::SEND);
    Form().Open(1);  // 3, 5 or 10
    Form().playnum_dropdown->SetValue(1);
    Form().toggle_selectplay->SetOn(true);
    EXPECT_EQ(Form().selectnumText->Value(), "1/5");
    Touch(Form().btn_selectplay);
    for (int32_t i = 1; i <= 3; ++i) Form().selectMemberUI->Choose(somebody + i, true);
    Touch(Form().selectMemberUI->btn_close);
    EXPECT_EQ(Form().selectnumText->Value(), "4/5");
    sent.clear();
    Touch(Form().btn_send);
    EXPECT_EQ(Told(), TextOf("SYSTEM_TIPS_748"));
    EXPECT_EQ(Asked(ask::RED_PACKET_PREORDER), 0);
    Form().playnum_dropdown->SetValue(0);
    EXPECT_EQ(Form().selectnumText->Value(), "1/3") << "fewer shares than were chosen";
    Form().toggle_selectplay->SetOn(false);
    Form().input_message->SetValue("");
    Form().input_message->ended.Raise("");
    EXPECT_NE(Form().input_message->Value(), "");
    Touch(Form().btn_send);
    EXPECT_EQ(Asked(ask::RED_PACKET_PREORDER), 1);
    EXPECT_FALSE(Form().btn_send->Interactable());
    game::Hear(answer::RED_PACKET_PREORDER_ERROR, {.error_code = 2372});
    EXPECT_TRUE(Form().btn_send->Interactable());
    EXPECT_EQ(Told(), TextOf("KEY_ERROR_2372"));
    const auto order = [&] {
        Form().btn_send->clicked.Raise();  // the page on which he pays may lie over it
        game::Hear(answer::RED_PACKET_PREORDER, {.int_value = 7});
        return !Tab().sendPopUI.Active();
    };
    EXPECT_TRUE(order());

    Form().Open(1);
    EXPECT_FALSE(order()) << "it isn't paid";
    now += 2001;
    EXPECT_TRUE(order());
}

TEST_F(RedPacketsTest, AnOrderOfAnotherPacketIsNotPaid) {
    OpenTab(REDPACK_PAGE::SEND);
    Form().Open(1);
    Touch(Form().btn_send);
    ASSERT_EQ(Asked(ask::RED_PACKET_PREORDER), 1);
    Form().Close();
    Form().Open(2);
    game::Hear(answer::RED_PACKET_PREORDER, {.int_value = 7});
    EXPECT_TRUE(Tab().sendPopUI.Active()) << "as it is when something is being paid";
    now += 2001;
    Touch(Form().btn_send);
    Form().toggle_luck->SetOn(true);
    game::Hear(answer::RED_PACKET_PREORDER, {.int_value = 8});
    EXPECT_TRUE(Tab().sendPopUI.Active()) << "he has changed it meanwhile";
    now += 2001;
    Touch(Form().btn_send);
    for (const bool is_luck : {false, true}) Form().toggle_luck->SetOn(is_luck);
    game::Hear(answer::RED_PACKET_PREORDER, {.int_value = 9});
    EXPECT_FALSE(Tab().sendPopUI.Active()) << "he has only looked at the other kind";
}

using RedPacketRowTest = RowTest;

std::vector<S2C_RedPacketSimpleInfo> DifferentPackets(int64_t soon) {
    return {{.id = "1",
             .config_id = 1,
             .content = "a",
             .name = "ben",
             .state = 1,
             .expire_time = soon,
             .total_count = 5},
            {.id = "2", .config_id = 3, .name = "carl", .state = 3, .exclusive = true},
            {.id = "3", .config_id = 9, .state = 2, .expire_time = soon, .received_count = 3}};
}
template <class Model>
std::vector<Model> RowsOf(const std::vector<S2C_RedPacketSimpleInfo>& packets) {
    std::vector<Model> rows;
    for (const S2C_RedPacketSimpleInfo& packet : packets) rows.push_back({packet});
    return rows;
}

TEST_F(RedPacketRowTest, PacketsKeepNothingOfOthers) {
    ExpectNothingLeft<GuildRedPackRobItem>(RowsOf<RedPackRobModel>(DifferentPackets(now + 3'600'500)));
}
TEST_F(RedPacketRowTest, SmallOnesKeepNothingOfOthers) {
    ExpectNothingLeft<GuildRedPackSmallItem>(RowsOf<RedPackSmallModel>(DifferentPackets(now)));
}
TEST_F(RedPacketRowTest, KindsKeepNothingOfOthers) {
    ExpectNothingLeft<GuildRedPackSendItem>(std::vector<RedPackSendModel>{{1}, {3}, {9}});
}
TEST_F(RedPacketRowTest, SharesKeepNothingOfOthers) {
    ExpectNothingLeft<RedPackRecordItem>(std::vector<RedPackRecordModel>{
        {.info = {.name = "a", .session_id = 812, .ingot_count = 5}, .is_max = true},
        {.info = {.name = "b"}, .is_exclusive = true},
        {.info = {.name = "c", .ingot_count = 7}}});
}

}  // namespace
}  // namespace game
