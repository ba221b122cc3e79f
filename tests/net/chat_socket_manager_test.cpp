#include "net/chat_socket_manager.h"

#include <chrono>
#include <gtest/gtest.h>
#include <map>
#include <mutex>
#include <optional>
#include <thread>

#include "engine/core/main_thread.h"
#include "net/messages/chat.h"
#include "tests/support/chat_messages.h"
#include "tests/support/game_server.h"

namespace game {
namespace {

using test::GameServer;

std::atomic<int64_t> chat_time;

// Where the way into the channels breaks off, the first time.
enum class Fault {
    None,
    Refused,
    GoneForLong,
    Silent,
    CutWhenConnected,
    CutWhenAnswered,
    CutWhenJoined,
    CutWhenChanged
};

class ChatJoining : public testing::TestWithParam<Fault> {
  protected:
    ChatJoining() {
        engine::MainThread::Claim();
        chat.NETWORK_TYPE = tolvi::NetWorkType::Tcp;
        chat.PING_TIMEOUT_TIME = 10'000;
    }
    ~ChatJoining() override { engine::MainThread::Clear(); }

    void Open(int port) {
        server.emplace(GameServer::Speaks::Tcp, GameServer::Habits{.port = port});
        server->AnswerWith([this](const GameServer::Message& message) { return Answer(message); });
    }
    std::vector<GameServer::Bytes> Answer(const GameServer::Message& message) {
        EXPECT_TRUE(message.intact);
        const auto request = ReadAs<C2S_MessageChat_VO>(message.content);
        const std::lock_guard lock(mutex);
        std::map<std::string, int>& channels = joined[message.connection];
        if (request.type == C2S_ChatMessageType::ping) {
            if (GetParam() == Fault::Silent && message.connection == 1) return {};
            return {BytesOf(S2C_MessageChatVO{.type = S2C_ChatMessageType::pong})};
        }
        if (request.type == C2S_ChatMessageType::join_channel)
            ++channels[request.data.Get<C2S_JoinChannelVO>().channel_id];
        if (request.type == C2S_ChatMessageType::join_channel_multy) {
            for (const auto& channel : request.data.Get<C2S_JoinChannelVOs>().join_vos)
                ++channels[channel.channel_id];
        }
        if (request.type == C2S_ChatMessageType::quit_channel)
            --channels[request.data.Get<C2S_QuitChannelVO>().channel_id];
        return {};
    }
    // What the server believes that the client hears.
    std::map<std::string, int> Heard() {
        const std::lock_guard lock(mutex);
        std::map<std::string, int> heard =
            joined.empty() ? std::map<std::string, int>() : joined.rbegin()->second;
        std::erase_if(heard, [](const auto& channel) { return channel.second == 0; });
        return heard;
    }

    template <class Condition>
    bool Wait(Condition condition, int64_t step = 50) {
        for (int i = 0; i < 10'000; ++i) {
            engine::MainThread::Pump();
            chat_time += step;
            chat.NetWorkCheck();
            if (condition()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
    void Cut(Fault when) {
        if (GetParam() != when) return;
        const int64_t number = chat.ConnectionNumber();
        server->Disconnect();
        ASSERT_TRUE(Wait([&] { return chat.ConnectionNumber() != number; }));
    }

    std::mutex mutex;
    std::map<int, std::map<std::string, int>> joined;  // by connection: how often each channel
    ChatSocketManager chat{ServerConnection::Checks::ByHand, [] { return chat_time.load(); }};
    std::optional<GameServer> server;
};

TEST_P(ChatJoining, EndsWithEachWantedChannelOnce) {
    Open(0);
    const int port = server->Port();
    const bool is_gone = GetParam() == Fault::Refused || GetParam() == Fault::GoneForLong;
    if (is_gone) server.reset();
    chat.JoinChannel(
        {{.channel_id = "world"}, {.channel_id = "guild"}, {.channel_id = ""}, {.channel_id = "world"}});
    chat.DoConnect("127.0.0.1", port, "game");
    if (is_gone) {
        using Step = ServerConnection::NET_CHECK_STEP;
        const Step last = GetParam() == Fault::GoneForLong ? Step::FAILD : Step::RETRY;
        ASSERT_TRUE(Wait([&] { return chat.network_check_state() == last; }, 2001));
        Open(port);
    }
    Cut(Fault::CutWhenConnected);
    ASSERT_TRUE(Wait([&] { return chat.IsConnected(); }));
    Cut(Fault::CutWhenAnswered);
    using Channels = std::map<std::string, int>;
    ASSERT_TRUE(Wait([&] { return Heard() == Channels{{"world", 1}, {"guild", 1}}; }));
    Cut(Fault::CutWhenJoined);
    chat.JoinChannel({{.channel_id = "room"}, {.channel_id = "world"}});
    chat.QuitChannel({"guild", "nowhere"});
    Cut(Fault::CutWhenChanged);
    EXPECT_TRUE(Wait([&] { return Heard() == Channels{{"world", 1}, {"room", 1}}; }));

    chat.QuitClear();
    EXPECT_FALSE(chat.IsWanted());
    EXPECT_TRUE(chat.Channels().empty());
}

INSTANTIATE_TEST_SUITE_P(Faults, ChatJoining,
                         testing::Values(Fault::None, Fault::Refused, Fault::GoneForLong, Fault::Silent,
                                         Fault::CutWhenConnected, Fault::CutWhenAnswered,
                                         Fault::CutWhenJoined, Fault::CutWhenChanged));

// To the chat server a client is nobody until he has joined his channels: it drops what he says before.
TEST(ChatThreads, WhoIsConnectedIsKnownToTheServer) {
    engine::MainThread::Claim();
    GameServer server(GameServer::Speaks::Tcp);
    server.AnswerWith([](const GameServer::Message& message) -> std::vector<GameServer::Bytes> {
        if (ReadAs<C2S_MessageChat_VO>(message.content).type != C2S_ChatMessageType::ping) return {};
        return {BytesOf(S2C_MessageChatVO{.type = S2C_ChatMessageType::pong})};
    });
    ChatSocketManager chat{ServerConnection::Checks::ByHand, [] { return chat_time.load(); }};
    chat.NETWORK_TYPE = tolvi::NetWorkType::Tcp;
    chat.JoinChannel({{.channel_id = "world"}});
    // Without a pause: he speaks as soon as he can.
    const auto await = [&](const auto& condition) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::minutes(1);
        while (!condition() && std::chrono::steady_clock::now() < end) {
            engine::MainThread::Pump();
            chat.NetWorkCheck();
        }
        return condition();
    };
    for (int connection = 1; connection <= 50; ++connection) {
        chat.DoConnect("127.0.0.1", server.Port(), "game");
        ASSERT_TRUE(await([&] { return chat.IsConnected(); }));
        ASSERT_TRUE(chat.SendMessage({.channel_id = "world"}));
        std::vector<int32_t> said;
        ASSERT_TRUE(await([&] {
            said.clear();
            for (const GameServer::Message& message : server.Messages()) {
                if (message.connection == connection)
                    said.push_back(ReadAs<C2S_MessageChat_VO>(message.content).type);
            }
            return said.size() == 3;
        }));
        EXPECT_EQ(said, (std::vector<int32_t>{C2S_ChatMessageType::ping, C2S_ChatMessageType::join_channel,
                                              C2S_ChatMessageType::send_message}));
    }
    engine::MainThread::Clear();
}

}  // namespace
}  // namespace game
