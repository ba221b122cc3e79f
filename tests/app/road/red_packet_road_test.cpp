// Red packets between two players, through the client and its servers, and every trouble on the way.
#include <string>

#include "app/chat/chat_data_manager.h"
#include "app/stores/people/guild.h"
#include "base/utils.h"
#include "net/messages/account.h"
#include "net/messages/draws.h"
#include "net/messages/guild.h"
#include "net/messages/recharge.h"
#include "tests/app/road/troubled_test.h"
#include "tests/support/guest.h"
#include "tests/ui/seen_rows.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/guilds/red_packets.h"
#include "tools/local_server/recharge/orders.h"
#include "ui/guild/guild_ui.h"
#include "ui/guild/red_packets/red_packet_popup.h"
#include "ui/payment/confirm_order_ui.h"

namespace game {
namespace {

class RedPacketRoadTest : public TroubledTest {
  protected:
    // In a guild of three, which Ben leads. What is sent there is announced to those who hear its chat.
    void SetUp() override {
        Server::ReplaceForTest(nullptr, [] { return tolvi::Utils::GetCurrentMillisecond() + later_; });
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
        Servers().GetPlayers().Change(ben.id,
                                      [](Player& player) { player.character.resources[0] = 100'000; });
        ben.Ask(C2S_MESSAGE_TYPE::GUILD_CREAT_GUILD, {.guild_name = "夜灯",
                                                      .guild_declare = "来吧",
                                                      .guild_icon = "guild/lion",
                                                      .join_condition = 1,
                                                      .guild_restrictions_ids = {6, 1}});
        const int32_t guild = ben.Told(S2C_MESSAGE_TYPE::GUILD_UPDATE_SYNC).guild_info.guild_id;
        carl.Ask(C2S_MESSAGE_TYPE::GUILD_APPLY_JOIN_GUILD, {.guild_id = guild});
        Server::Send(C2S_MESSAGE_TYPE::GUILD_APPLY_JOIN_GUILD, {.guild_id = guild});
        ASSERT_TRUE(Await([] { return Store<Guild>().guild_info.members.size() == 3; }));
        ASSERT_TRUE(Await([] { return IsHeard(ChatChannels::GetGuildChannelID()); }));
    }
    ~RedPacketRoadTest() override {
        Server::ReplaceForTest(nullptr, nullptr);
        Servers().GetPlayers().Change([](Changes& all) {
            all.Of(guilds) = {};
            all.Of(red_packets) = {};
        });
    }

    void TouchSoon(const Widget<Button>& button) {
        ASSERT_TRUE(Await([&] {
            return button && button->Visible() && button->Interactable() && IsReached(button->Object());
        }));
        Touch(button);
    }
    static Widget<GuildRedPackPopUI> Popup() { return HallScreens::Held<GuildRedPackPopUI>(); }
    static int64_t JadeOnServer() {
        return Servers().GetPlayers().Find(Store<UserCurrentDBVO>().user_id)->character.resources[1];
    }
    static size_t Sent() { return Servers().GetPlayers().Find(red_packets).sent.size(); }

    Guest ben{Servers(), "ben with a packet"}, carl{Servers(), "carl without one"};
    static inline int64_t later_ = 0;  // ms; the client remembers when something was bought last
};

TEST_F(RedPacketRoadTest, ComesIsOpenedAndThankedFor) {
    using namespace C2S_MESSAGE_TYPE;
    HallScreens::Open<GuildUI_V3>([](GuildUI_V3& window) { window.Open(true, GUILD_PAGE::MAIN); });
    ASSERT_TRUE(Await([] { return HallScreens::Held<GuildUI_V3>().Active(); }));
    const int32_t number = ben.Ask(RED_PACKET_PREORDER, S2C_MESSAGE_TYPE::RED_PACKET_PREORDER,
                                   {.id = 1, .type = 2, .num = 3, .content = "大吉大利"})
                               .int_value;
    Servers().GetPlayers().Change(ben.id, orders, [&](Orders& all, Player&) {
        all.open.push_back({.trade_no = "1", .product = "red_packet_180", .is_paid = true, .thing = number});
    });
    ben.Ask(RECHARGE_QUERY_INVENTORY_RELEASE);
    ASSERT_TRUE(Await([] { return Popup().Active(); }));
    const int64_t before = JadeOnServer();
    TouchSoon(Popup()->listUI->btn_open);
    ASSERT_TRUE(Await([] { return Popup()->IsPage(REDPACKPOP_PAGE::OPEN); }));
    const int64_t got = JadeOnServer() - before;
    EXPECT_GT(got, 0);
    EXPECT_EQ(Popup()->openUI->diamondnum_text->Value(), std::to_string(got));
    EXPECT_TRUE(Await([&] { return Store<UserCurrentDBVO>().resources.at(1) == JadeOnServer(); }));
    TouchSoon(Popup()->openUI->btn_record);
    EXPECT_TRUE(Await([] { return RowIn<RedPackRecordItem>(Popup()->openUI->recordUI->Object()); }));
    const std::string thanks = Popup()->openUI->input_reply->Value();
    TouchSoon(Popup()->openUI->btn_send_thank);
    EXPECT_TRUE(Await([&] {
        const ChatLines& lines =
            ChatDataManager::Instance().GetChatListOfType(ChatChannelType::Chat_Channel_Guild);
        return !lines.empty() && lines.back()->message == thanks;
    }));
    EXPECT_TRUE(Await([] { return Popup()->openUI->thanked.Active(); }));
}

// ---- troubles

class TroubledRedPacketRoadTest : public RedPacketRoadTest,
                                  public testing::WithParamInterface<TroubledStep> {};

TEST_P(TroubledRedPacketRoadTest, WhatIsPaidForIsSentOnce) {
    const auto& [name, request, trouble] = GetParam();
    HallScreens::Open<GuildUI_V3>([](GuildUI_V3& window) { window.Open(true, GUILD_PAGE::REDPACK); });
    ASSERT_TRUE(Await([] { return HallScreens::Held<GuildUI_V3>().Active(); }));
    GuildRedPackUI& tab = *HallScreens::Held<GuildUI_V3>()->guild_main_UI3->guild_redpackUI;
    ASSERT_TRUE(Await([&] { return RowIn<GuildRedPackSendItem>(tab.sendUI->Object()); }));
    TouchSoon(RowIn<GuildRedPackSendItem>(tab.sendUI->Object())->btn_open);
    const auto order = [] { return HallScreens::Held<ConfirmOrderUI>(); };
    const auto press = [&] {
        later_ += 3000;
        TouchSoon(order().Active() ? order()->confirmBtn : tab.sendPopUI->btn_send);
    };
    const bool is_order = request == C2S_MESSAGE_TYPE::RED_PACKET_PREORDER.id;
    if (!is_order) {
        press();
        ASSERT_TRUE(Await([&] { return order().Active(); }));
    }
    const auto asked = Spoil(request, trouble);
    press();
    ASSERT_TRUE(Await([&] { return asked->Has(GetParam().request); }));
    if (trouble == Trouble::Refused) {
        ASSERT_TRUE(Await([] { return !Message().empty(); }));
        MainSceneCanvasUI::Instance()->error_ui->Close();
    } else if (trouble != Trouble::AskedTwice) {
        LoseConnection();
        ASSERT_TRUE(Await([&] { return asked->Has(C2S_MESSAGE_TYPE::LOAD_CACHE_MESSAGES.id); }));
        ASSERT_TRUE(Settle());
    }
    if (is_order) {
        if (trouble != Trouble::AskedTwice) press();
        ASSERT_TRUE(Await([&] { return order().Active(); }));
        press();
    }
    EXPECT_TRUE(Await([] { return Sent() == 1; }));
    EXPECT_TRUE(Await([] { return Popup().Active(); })) << "he sees it, too";
    Server::Send(C2S_MESSAGE_TYPE::RECHARGE_GET_REWARD_INFO);
    ASSERT_TRUE(Await([&] { return asked->Has(C2S_MESSAGE_TYPE::RECHARGE_GET_REWARD_INFO.id); }));
    EXPECT_EQ(Sent(), 1u);
}
constexpr int32_t ordering = C2S_MESSAGE_TYPE::RED_PACKET_PREORDER.id;
constexpr int32_t paying = C2S_MESSAGE_TYPE::RECHARGE_QUERY_INVENTORY_RELEASE.id;
INSTANTIATE_TEST_SUITE_P(When, TroubledRedPacketRoadTest,
                         TroublesIn({{"Ordering", ordering}, {"Paying", paying, false}}), NameOfStep);

}  // namespace
}  // namespace game
