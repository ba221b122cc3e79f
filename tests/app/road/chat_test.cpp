// The chat, between two clients and the local server.
#include <gmock/gmock.h>

#include "app/chat/chat_data_manager.h"
#include "app/chat/chat_sender.h"
#include "base/storage/json_manager.h"
#include "net/chat_socket_manager.h"
#include "tests/app/road/client_test.h"
#include "tests/support/guest.h"
#include "ui/canvases/hall_screens.h"
#include "ui/chat/chat_ui.h"

namespace game {
namespace {

using testing::Contains, testing::HasSubstr;

// Another client's connection to the chat.
class ChatGuest {
  public:
    ChatGuest(int port, const Guest& guest) : id_(guest.id) {
        chat_.NETWORK_TYPE = tolvi::NetWorkType::Tcp;
        chat_.JoinChannel({{.channel_id = ChatChannels::GetOtherChannelId(id_), .is_auto_release = 1},
                           {.channel_id = DEFINE::CHAT_LOBBY_CHANNLE_ID()}});
        chat_.DoConnect("127.0.0.1", port, DEFINE::CHAT_PROJECT_ID);
    }
    bool IsThere() {
        Listen();
        return chat_.IsConnected();
    }
    void Say(const std::string& channel, const std::string& text) {
        const ChatVO sender{
            .name = "ben", .session_id = id_, .channel_id = ChatChannels::GetOtherChannelId(id_)};
        chat_.SendMessage({.channel_id = channel,
                           .message = text,
                           .parameter = tolvi::JsonManager::JsonVoToString(sender),
                           .session_id = id_});
    }
    const std::vector<std::string>& Listen() {
        chat_.MainThreadUpdate([this](const S2C_MessageChatVO& message) {
            if (message.type == S2C_ChatMessageType::send_message)
                heard_.push_back(message.GetData<S2C_SendMessageVO>().message);
        });
        return heard_;
    }

  private:
    const int32_t id_;
    ChatSocketManager chat_;
    std::vector<std::string> heard_;
};

struct ChatRoadTest : ClientTest {
    void Enter() {
        Start();
        ASSERT_EQ(Play(), "");
        ASSERT_TRUE(Settle());
        ASSERT_TRUE(Await([] { return ChatSocketManager::Instance().IsConnected(); }));
    }
    // Whether the player sees such a line in the bar.
    static bool Sees(std::string_view text) {
        std::vector<std::string> lines;
        const auto add = [&](const auto& self, const engine::SceneObject& object) -> void {
            if (const auto* line = object.Get<ChatMainUIItem>(); line && line->Visible())
                lines.push_back(line->player_message->Value());
            for (int i = 0; i < object.ChildCount(); ++i) self(self, object.Child(i));
        };
        add(add, MainSceneCanvasUI::Instance()->mainUI->chatMainSmallUI->Object());
        return std::ranges::any_of(lines, [&](const std::string& line) { return line.ends_with(text); });
    }
};

TEST_F(ChatRoadTest, TwoClientsTalkInTheWorldAndAlone) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    Guest account(Servers(), "ben");
    ChatGuest ben(Servers().Chat().Wire().Port(), account);
    ASSERT_TRUE(Await([&] { return ben.IsThere(); }));

    ben.Say(DEFINE::CHAT_LOBBY_CHANNLE_ID(), "<color=#ff0000>anybody here?</color>");
    EXPECT_TRUE(Await([] { return Sees("</color>anybody here?"); }));

    Touch(MainSceneCanvasUI::Instance()->mainUI->chatMainSmallUI->open_chat);
    ASSERT_TRUE(Await([] { return ChatUI::IsOpen(); }));
    const Widget<ChatSendGroup> input = HallScreens::Held<ChatUI>()->chat_send_group_obj;
    Type(input->inputField, "me");
    Touch(input->send_button);
    EXPECT_TRUE(Await([&] { return std::ranges::count(ben.Listen(), "me") == 1; }));
    EXPECT_TRUE(Await([] { return Sees("me"); }));
    EXPECT_FALSE(input->send_button->Interactable()) << "others want to be heard, too";
    EXPECT_EQ(ChatSender::Send(ChatChannelType::Chat_Channel_World, {.text = "at once"}), "SYSTEM_TIPS_241");

    const ChatDataManager& chats = ChatDataManager::Instance();
    ben.Say(ChatChannels::GetSelfChannelId(), "only for you");
    const std::string chat = ChatChannels::GetOtherChannelId(account.id);
    ASSERT_TRUE(Await([&] { return chats.GetTempMessageData(chat).size() == 1; }));
    bool is_sent = false;
    ASSERT_TRUE(Await([&] {
        return is_sent = is_sent || ChatSender::SendPrivate(account.id, {.text = "and for you"}).empty();
    }));
    EXPECT_TRUE(Await([&] { return std::ranges::count(ben.Listen(), "and for you") == 1; }));
    EXPECT_TRUE(Await([&] { return chats.GetTempMessageData(chat).size() == 2; }));
}

TEST_F(ChatRoadTest, ALostConnectionComesBackWithAllChannels) {
    ASSERT_NO_FATAL_FAILURE(Enter());
    ChatSocketManager& server = ChatSocketManager::Instance();
    server.PING_TIMEOUT_TIME = 200;
    const int64_t number = server.ConnectionNumber();
    Servers().Chat().Wire().Disconnect();
    ASSERT_TRUE(Await([&] { return server.ConnectionNumber() != number && server.IsConnected(); }));
    Servers().Chat().Wire().Do([] {
        Servers().Chat().Service().Say(DEFINE::CHAT_LOBBY_CHANNLE_ID(), "welcome back",
                                       {.session_id = 90001});
    });
    EXPECT_TRUE(Await([] { return Sees("welcome back"); }));
    server.PING_TIMEOUT_TIME = 2000;
}

}  // namespace
}  // namespace game
