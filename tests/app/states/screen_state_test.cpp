#include "app/states/screen_state.h"

#include "app/feature.h"
#include "app/states/private_chats_here.h"
#include "app/states/state_events.h"
#include "app/stores/question.h"
#include "config/constants/chat_from_ui.h"
#include "net/messages/chat.h"
#include "net/messages/mail.h"
#include "net/messages/pvp.h"
#include "tests/app/road/client_test.h"
#include "ui/chat/chat_ui.h"
#include "ui/main/user_information_ui.h"
#include "ui/profile/individual_main_page_ui.h"
#include "ui/tips/help_tip_ui.h"
#include "ui/tips/item_info_tips_ui.h"

namespace game {
namespace {

class InformationState : public ScreenState<UserInformationUI> {
  public:
    using ScreenState::ScreenState;
    void DelayEnter(UserInformationUI& screen) override {
        screen.Open();
        ShowRefusals({S2C_MESSAGE_TYPE::PVP_CREATOR_ROOM_FINISH_ERROR});
        TakeTempChats(ChatFromUI::TOWER_COMMON);
        LeadToPlayers();
    }
};

class ScreenStateTest : public ClientTest {
  protected:
    void SetUp() override {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
        Game::Instance()->AddState(GameState<InformationState>("GAME_STATE_INFORMATION"));
    }
    static const MainSceneCanvasUI& Canvas() { return *MainSceneCanvasUI::Instance(); }
    static bool IsOpen() { return HallScreens::Held<UserInformationUI>()->Visible(); }
    static void Push(int32_t type, Payload data) {
        S2C_MessageVO message;
        message.type = type;
        message.data = std::move(data);
        UDPNetManager::Instance().LocalServerMessageInvoke(message);
    }
    static void PushRefusal() {
        Push(S2C_MESSAGE_TYPE::PVP_CREATOR_ROOM_FINISH_ERROR, S2C_Lobby_Error{.error_code = 4242});
    }
};

TEST_F(ScreenStateTest, DropsAScreenThatComesTooLate) {
    Game::Instance()->SetState("GAME_STATE_INFORMATION");
    runtime.Frame();
    EXPECT_TRUE(Canvas().mainUI->Visible()) << "until the screen is there";
    Game::Instance()->SetState("GAME_STATE_MAIN");
    ASSERT_TRUE(Await([] { return bool(HallScreens::Held<UserInformationUI>()); }));
    for (int frame = 0; frame < 3; ++frame) runtime.Frame();
    EXPECT_FALSE(IsOpen());
    EXPECT_TRUE(IsThere("GAME_STATE_MAIN") && Canvas().mainUI->Visible());
}

TEST_F(ScreenStateTest, NoWindowIsSeenOverTheNextPage) {
    const auto show = [](auto& window) { window.Object().SetActive(true); };
    HallScreens::Open<ItemInfoTipsUI>(show);
    ASSERT_TRUE(Await([] { return HallScreens::Held<ItemInfoTipsUI>().Active(); }));
    HallScreens::Open<HelpTipUI>(show);  // it takes a while
    Game::Instance()->SetState("GAME_STATE_INFORMATION");
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_INFORMATION") && HallScreens::Held<HelpTipUI>(); }));
    EXPECT_FALSE(HallScreens::Held<ItemInfoTipsUI>().Active() || HallScreens::Held<HelpTipUI>().Active());
    EXPECT_TRUE(IsOpen());
}

TEST_F(ScreenStateTest, ListensUntilItIsLeft) {
    Game::Instance()->SetState("GAME_STATE_INFORMATION");
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_INFORMATION"); }));
    EXPECT_TRUE(IsOpen());
    EXPECT_FALSE(Canvas().mainUI->Visible());
    PushRefusal();
    EXPECT_EQ(Message(), "KEY_ERROR_4242");
    Canvas().error_ui->Close();
    EXPECT_FALSE(CanBeginChats()) << "not from there, but one that begins elsewhere opens";
    const size_t tips = Canvas().tipUI->Object().ChildCount();
    Push(S2C_MESSAGE_TYPE::CHAT_TEMP_CHECK_CHANNEL,
         S2C_TempChatCheckChannelResult{.target_session_id = 7, .is_banned = true});
    EXPECT_EQ(Canvas().tipUI->Object().ChildCount(), tips + 1);

    Game::Instance()->SetState("GAME_STATE_MAIN");
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_MAIN"); }));
    EXPECT_FALSE(IsOpen());
    EXPECT_TRUE(CanBeginChats());
    PushRefusal();
    EXPECT_EQ(Message(), "");
}

// The answer may take a while, and he goes on.
TEST_F(ScreenStateTest, AChatOpensOnlyOnThePageWhereItWasAskedFor) {
    constexpr int32_t other = 90001;
    ChatDataManager::Instance().tempChatVo.pannel.session_id = other;
    const auto ask = [] { Question::NoteSent(C2S_MESSAGE_TYPE::CHAT_TEMP_CHECK_CHANNEL.id); };
    const auto answer = [&] {
        Push(S2C_MESSAGE_TYPE::CHAT_TEMP_CHECK_CHANNEL,
             S2C_TempChatCheckChannelResult{.target_session_id = other});
        for (int frame = 0; frame < 5; ++frame) runtime.Frame();
    };
    ask();
    Game::Instance()->SetState("GAME_STATE_INFORMATION");
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_INFORMATION"); }));
    answer();
    EXPECT_FALSE(ChatUI::IsOpen());
    ask();
    answer();
    EXPECT_TRUE(ChatUI::IsOpen());
}

TEST_F(ScreenStateTest, LeadsToThePagesOfPlayers) {
    constexpr const char* page = "GAME_STATE_INDIVIDUAL_MAIN_PAGE";
    Game::Instance()->SetState("GAME_STATE_INFORMATION");
    ASSERT_TRUE(Await([&] { return IsThere("GAME_STATE_INFORMATION"); }));
    EVENT_DEFINE::INDIVIDUA_OPEN_MAIN_PAGE_UI.Raise(90001, false);
    EXPECT_TRUE(Await([&] { return IsThere(page); }));
    EXPECT_EQ(HallScreens::Held<IndividualMainPageUI>()->session_id, 90001);
}

TEST_F(ScreenStateTest, ALostConnectionOpensWhatWaitsForAnAnswer) {
    struct Locks : BasicUIScreen {
        using BasicUIScreen::LockUntilAnswer;
    };
    const Widget<Button>& button = Canvas().mainUI->player_button;
    Locks::LockUntilAnswer(button, {S2C_MESSAGE_TYPE::MAIL_STATE_UPDATE});
    runtime.Frame();
    EXPECT_FALSE(button->Interactable());
    UDPNetManager::Instance().CloseConnect();
    runtime.Frame();
    EXPECT_TRUE(button->Interactable());
}

}  // namespace
}  // namespace game
