// The chat, between two clients and the local server.
#include <gmock/gmock.h>

#include "app/chat/chat_cd_time.h"
#include "app/chat/chat_data_manager.h"
#include "app/chat/chat_sender.h"
#include "app/chat/voice/game_voice_manager.h"
#include "app/rooms/room_rules.h"
#include "app/stores/belongings/backpack.h"
#include "base/storage/json_manager.h"
#include "engine/audio/audio_clip.h"
#include "engine/core/text.h"
#include "engine/io/device.h"
#include "net/chat_socket_manager.h"
#include "net/messages/guild.h"
#include "tests/app/road/chat_guest.h"
#include "tests/app/road/troubled_test.h"
#include "tests/support/guest.h"
#include "ui/canvases/hall_screens.h"
#include "ui/chat/chat_ui.h"

namespace game {
namespace {

using testing::Contains, testing::HasSubstr;

struct ChatRoadTest : TroubledTest {
    void Enter() {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
        ASSERT_TRUE(Await([&] { return IsHeard(DEFINE::CHAT_LOBBY_CHANNLE_ID()); }));
        // It begins with the calls into rooms.
        MainSceneCanvasUI::Instance()->mainUI->chatMainSmallUI->SetChatPage(
            ChatChannelType::Chat_Channel_World);
    }
};

TEST_F(ChatRoadTest, TwoClientsTalkInTheWorldAndAlone) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest account(Servers(), "ben");
    ChatGuest ben(Servers(), account);
    ASSERT_TRUE(Await([&] { return ben.IsThere(); }));

    ben.Say(ben.world, "<color=#ff0000>anybody here?</color>");
    EXPECT_TRUE(Await([] { return IsInChatBar("</color>anybody here?"); }));

    Touch(MainSceneCanvasUI::Instance()->mainUI->chatMainSmallUI->open_chat);
    ASSERT_TRUE(Await([] { return ChatUI::IsOpen(); }));
    const Widget<ChatSendGroup> input = HallScreens::Held<ChatUI>()->chat_send_group_obj;
    Type(input->inputField, "me");
    display.Feed({.keys = {{.key = engine::Key::Enter}}});
    runtime.Frame();
    // At once: a second later he may.
    EXPECT_EQ(ChatSender::Send(ChatChannelType::Chat_Channel_World, {.text = "at once"}), "SYSTEM_TIPS_241");
    EXPECT_FALSE(input->send_button->Interactable()) << "others want to be heard, too";
    input->emojiUI->chosen({.name = "too early"});
    EXPECT_TRUE(input->inputField->Focused()) << "he may have more to say";
    EXPECT_TRUE(Await([&] { return std::ranges::count(ben.Listen(), "me") == 1; }));
    EXPECT_TRUE(Await([] { return IsInChatBar("me"); }));

    EXPECT_EQ(ChatSender::SendSystemMessage(ChatChannelType::Chat_Channel_World, "he has gone"), "")
        << "that isn't he who speaks";

    const ChatDataManager& chats = ChatDataManager::Instance();
    ben.Say(ChatChannels::GetSelfChannelId(), "only for you");
    const std::string chat = ChatChannels::GetOtherChannelId(account.id);
    ASSERT_TRUE(Await([&] { return chats.GetTempMessageData(chat).size() == 1; }));
    ASSERT_TRUE(Await([&] {
        return ChatSender::SendMessageFriendOrTempChat(account.id, {.text = "and for you"}).empty();
    }));
    EXPECT_TRUE(Await([&] { return std::ranges::count(ben.Listen(), "and for you") == 1; }));
    EXPECT_TRUE(Await([&] { return chats.GetTempMessageData(chat).size() == 2; }));
    EXPECT_EQ(std::ranges::count(ben.Listen(), "too early"), 0);
}

// He holds the button and speaks, turns to another page, and is heard where he has begun.
TEST_F(ChatRoadTest, AVoiceIsRecordedSentAndHeard) {
    const engine::Sound tone{8000, 1, std::vector<int16_t>(4000, 9000)};
    const std::string file = engine::PersistentFolder() + "/said.ogg";
    engine::WriteFile(file, engine::EncodeVoice(tone));
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest account(Servers(), "ben");
    ChatGuest ben(Servers(), account);
    ASSERT_TRUE(Await([&] { return ben.IsThere(); }));
    Touch(MainSceneCanvasUI::Instance()->mainUI->chatMainSmallUI->open_chat);
    ASSERT_TRUE(Await([] { return ChatUI::IsOpen(); }));
    ChatUI& window = *HallScreens::Held<ChatUI>();
    const Widget<ChatTalkUI> talk = window.chat_send_group_obj->talk_obj;
    const ChatAddress world{.page = ChatChannelType::Chat_Channel_World};
    GameVoiceManager& voices = GameVoiceManager::Instance();

    engine::Device().microphone = file;
    const engine::Vec2 button =
        engine::Area::Of(window.chat_send_group_obj->talk_button->Object())->ScreenRect().Center();
    Hold(button);
    EXPECT_TRUE(talk->talk_down.Active() && voices.Engine().IsRecording());
    runtime.Frame(2);
    Hold(button - engine::Vec2{0, 100});
    EXPECT_TRUE(talk->talk_up.Active() && !voices.Engine().IsRecording()) << "he has changed his mind";
    Hover(button);
    EXPECT_FALSE(talk.Active());
    EXPECT_EQ(ChatCDTime::Instance().Left(world.page), 0);
    engine::Device().microphone.clear();
    WaitForNextTap();

    Touch(window.chat_send_group_obj->emoji_button);
    const Widget<ChatEmojiUI> emojis = window.chat_send_group_obj->emojiUI;
    ASSERT_TRUE(Await([&] { return emojis->emojiPageUI->GetItemsCount() > 5; }));
    emojis->SelectIcon(*emojis->emojiPageUI->Data->front());
    EXPECT_FALSE(emojis.Active());
    EXPECT_TRUE(Await([&] { return std::ranges::count(ben.Listen(), "EMOJI_1400002_NAME") == 1; }));

    talk->TalkDown(world);
    talk->TalkUp();
    EXPECT_FALSE(talk.Active()) << "nobody has said anything";
    engine::Device().microphone = file;
    talk->TalkDown(world);
    ASSERT_TRUE(talk.Active());
    runtime.Frame(3.2);
    talk->TalkUp();
    window.SetChatPage(ChatChannelType::Chat_Channel_Friend, false);
    engine::Device().microphone.clear();

    ASSERT_TRUE(Await([&] { return std::ranges::count(ben.Listen(), "3") == 1; }));
    const auto line = tolvi::JsonManager::StringToVO<ChatVO>(ben.latest.parameter);
    const size_t end = line->parameter.find('|');
    const std::string name = line->parameter.substr(0, end), url = line->parameter.substr(end + 1);
    // As on the other device.
    engine::DeleteFile(GameVoiceManager::PathOf(name));
    voices.PlayVoice(name, url);
    EXPECT_TRUE(Await([&] { return voices.Engine().GetSpeakerLevel() > 10; }));
    voices.StopVoice();
}

TEST_F(ChatRoadTest, WhoCallsOthersSaysSomething) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    const auto calls = [] {
        return ChatDataManager::Instance().GetChatListOfType(ChatChannelType::Chat_Channel_ALL_Call_UP);
    };
    EXPECT_EQ(ChatSender::SendCallUp(false, {.room_id = 1, .level = 1, .game_mode = 1}, {}), "");
    ASSERT_TRUE(Await([&] { return !calls().empty(); }));
    EXPECT_NE(calls().back()->message, "empty");
}

// Whoever sees it still open after a lost connection presses again.
TEST_F(ChatRoadTest, ATrumpetIsBlownOnce) {
    constexpr int32_t trumpet = 100013, request = C2S_MESSAGE_TYPE::USE_SMALL_HORN.id;
    const auto owned = [] { return Store<Backpack>().GetItemNumByConfigyID(trumpet); };
    ASSERT_NO_FATAL_FAILURE(Enter());
    Servers().GetPlayers().Change(Store<UserCurrentDBVO>().user_id, [](Player& player) {
        Players::Give(player, {}, {{{.id = trumpet, .count = 3}}});
    });
    Server::Send(C2S_MESSAGE_TYPE::LOAD_CACHE_MESSAGES);
    ASSERT_TRUE(Await([&] { return owned() == 3; }));
    Touch(MainSceneCanvasUI::Instance()->mainUI->chatMainSmallUI->open_chat);
    ASSERT_TRUE(Await([] { return ChatUI::IsOpen(); }));
    const ChatUI& window = *HallScreens::Held<ChatUI>();
    const Widget<ChatLabaPopUI> horn = window.chatLabaPopUI;
    int left = 3;
    for (const Trouble trouble : {Trouble::RequestLost, Trouble::AnswerLost}) {
        SCOPED_TRACE(static_cast<int>(trouble));
        if (!horn.Active()) window.chat_send_group_obj->world_laba_button->clicked.Raise();
        Type(horn->msg_text, "hear me");
        const auto asked = Spoil(request, trouble);
        horn->btn_ok->clicked.Raise();
        ASSERT_TRUE(Await([&] { return asked->Has(request); }));
        LoseConnection();
        ASSERT_TRUE(Await([&] { return asked->Has(C2S_MESSAGE_TYPE::LOAD_CACHE_MESSAGES.id); }));
        ASSERT_TRUE(Settle());
        if (trouble == Trouble::RequestLost) {
            EXPECT_TRUE(horn.Active()) << "nobody has heard it";
            horn->btn_ok->clicked.Raise();
        }
        EXPECT_TRUE(Await([&] { return !horn.Active(); }));
        EXPECT_EQ(owned(), --left);
    }
}

// One that is over says so.
TEST_F(ChatRoadTest, ARedPacketAnswers) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Server::Send(C2S_MESSAGE_TYPE::RED_PACKET_SINGLE_INFO, {.str_value = "1"});
    EXPECT_TRUE(Await([] { return MainSceneCanvasUI::Instance()->error_ui->Visible(); }));
}

TEST_F(ChatRoadTest, ALostConnectionComesBackWithAllChannels) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    ChatSocketManager& server = ChatSocketManager::Instance();
    const int64_t number = server.ConnectionNumber(), patience = server.PING_TIMEOUT_TIME;
    server.PING_TIMEOUT_TIME = 200;
    Servers().Chat().Wire().Disconnect();
    ASSERT_TRUE(Await([&] { return server.ConnectionNumber() != number; }));
    server.PING_TIMEOUT_TIME = patience;
    ASSERT_TRUE(Await([] { return IsHeard(DEFINE::CHAT_LOBBY_CHANNLE_ID()); }));
    Servers().Chat().Wire().Do([] {
        Servers().Chat().Service().Say(DEFINE::CHAT_LOBBY_CHANNLE_ID(), "welcome back",
                                       {.session_id = 90001});
    });
    EXPECT_TRUE(Await([] { return IsInChatBar("welcome back"); }));
}

}  // namespace
}  // namespace game
