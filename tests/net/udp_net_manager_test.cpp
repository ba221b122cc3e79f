#include "net/udp_net_manager.h"

#include <gtest/gtest.h>
#include <thread>

#include "base/game_event_manager.h"
#include "engine/core/main_thread.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/socket_utils.h"
#include "tests/support/game_server.h"

namespace game {
namespace {

using test::GameServer;
using Step = UDPNetManager::NET_CHECK_STEP;

std::atomic<int64_t> virtual_now;

GameServer::Bytes Header(int32_t type, int64_t time, std::vector<uint8_t> more = {}) {
    tolvi::ByteBuf buffer(12 + static_cast<int32_t>(more.size()));
    buffer.Write(type);
    buffer.Write(time);
    const engine::ByteView head = buffer.GetRaw();
    GameServer::Bytes bytes(head.begin(), head.end());
    bytes.insert(bytes.end(), more.begin(), more.end());
    return bytes;
}

// A manager on a clock of the test, and a server that answers pings.
class UDPNetManagerThreads : public testing::TestWithParam<GameServer::Speaks> {
  protected:
    UDPNetManagerThreads() {
        engine::MainThread::Claim();
        virtual_now = 100'000;
        net.NETWORK_TYPE = GetParam() == GameServer::Speaks::Tcp         ? tolvi::NetWorkType::Tcp
                           : GetParam() == GameServer::Speaks::WebSocket ? tolvi::NetWorkType::WebSocket
                                                                         : tolvi::NetWorkType::Kcp;
        tolvi::GameEventManager& events = tolvi::GameEventManager::Instance();
        events.RegisterEvent("SOCKET_EVENT_NET_WORK_RECONNECT", reconnects);
        events.RegisterEvent("SOCKET_EVENT_NET_WORK_ERROR", errors);
        events.RegisterEvent("SOCKET_SATBLE_CONNNETED", stables);
    }
    ~UDPNetManagerThreads() override {
        tolvi::GameEventManager& events = tolvi::GameEventManager::Instance();
        events.UnRegisterEvent("SOCKET_EVENT_NET_WORK_RECONNECT", reconnects);
        events.UnRegisterEvent("SOCKET_EVENT_NET_WORK_ERROR", errors);
        events.UnRegisterEvent("SOCKET_SATBLE_CONNNETED", stables);
        engine::MainThread::Clear();
    }

    static std::vector<GameServer::Bytes> AnswerPings(const GameServer::Message& message) {
        // The type stands behind the token, a text with its length as a 32-bit number.
        const auto at = 4 + message.content[3];
        const bool is_ping = message.content[at + 3] == 105 && message.content[at + 2] == 0;
        if (!is_ping) return {};
        return {Header(105, 5000)};
    }

    template <class Condition>
    bool Wait(Condition condition) {
        for (int i = 0; i < 5000; ++i) {
            engine::MainThread::Pump();
            net.MainThreadUpdate(0);
            if (condition()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    }
    void Later(int64_t milliseconds) {
        virtual_now += milliseconds;
        net.NetWorkCheck();
    }

    std::atomic<int> attempt = 0, error_count = 0, stable_count = 0;
    engine::Callback<void(int32_t, int32_t)> reconnects = [this](int32_t number, int32_t) {
        attempt = number;
    };
    engine::Callback<void(std::string)> errors = [this](std::string) { ++error_count; };
    engine::Callback<void(std::string, int32_t)> stables = [this](std::string, int32_t) { ++stable_count; };

    UDPNetManager net{UDPNetManager::Checks::ByHand, [] { return virtual_now.load(); }};
};

TEST_P(UDPNetManagerThreads, NoticesASilentServerAndComesBack) {
    auto server = std::make_unique<GameServer>(GetParam());
    server->AnswerWith(AnswerPings);
    const int port = server->Port();
    int connections = 0;
    net.MustBeConnet("localhost", port, [&](bool) { ++connections; });
    ASSERT_TRUE(Wait([&] { return connections == 1; }));
    EXPECT_FALSE(net.IsConnected());  // before its first word

    Later(1501);
    ASSERT_TRUE(Wait([&] { return net.IsConnected(); }));
    EXPECT_EQ(stable_count, 1);
    EXPECT_EQ(net.server_time(), 5000);
    EXPECT_EQ(net.LastSendMessageTime(), 0);

    // To a server that answers there is nothing to connect.
    int repeated = 0;
    net.DoConnect("localhost", port, [&](bool success) { repeated += success; });
    ASSERT_TRUE(Wait([&] { return repeated == 1; }));
    EXPECT_EQ(server->Connections(), 1);

    server->AnswerWith({});
    Later(1501);
    EXPECT_EQ(net.network_check_state(), Step::CHECK_PONG);
    Later(2001);
    EXPECT_EQ(net.network_check_state(), Step::RETRY);
    server->AnswerWith(AnswerPings);
    Later(500);
    EXPECT_EQ(attempt, 1);
    ASSERT_TRUE(Wait([&] { return net.network_check_state() == Step::CHECK_PING; }));
    Later(1501);
    ASSERT_TRUE(Wait([&] { return net.IsConnected(); }));
    EXPECT_EQ(stable_count, 2);
    EXPECT_EQ(connections, 1);
}

TEST_P(UDPNetManagerThreads, AMessageThatMakesNoSenseCostsOnlyItself) {
    GameServer server(GetParam());
    std::vector<int32_t> types;
    const UDPNetManager::Handler handler = [&](const S2C_MessageVO& message) {
        types.push_back(message.data ? message.type : -message.type);
    };
    const UDPNetManager::Handler removes = [&](const S2C_MessageVO&) { net.UnRegCallBack(4, handler); };
    for (const int32_t type : {4, 68, 40001}) net.RegCallBack(type, handler);
    int scripts = 0;
    net.SetScriptHandler([&](tolvi::ByteBuf message, int32_t type, int64_t) {
        scripts += type == 40001 && message.ReadableBytes() == 1;
    });
    bool connected = false;
    net.DoConnect("localhost", server.Port(), [&](bool success) { connected = success; });
    ASSERT_TRUE(Wait([&] { return connected; }));
    net.Send(C2S_MESSAGE_TYPE::GET_SERVER_LIST, C2S_EmptyVO());  // by which a KCP server knows its client
    ASSERT_TRUE(Wait([&] { return !server.Messages().empty(); }));
    EXPECT_TRUE(server.Messages()[0].intact);

    server.Send(Header(68, 1, {0, 127, 255, 255, 255}));  // a list of two thousand million servers
    server.Send(std::vector<uint8_t>{0, 0, 0});
    server.Send(Header(40001, 1, {9}));
    server.Send(Header(4, 7, {1}));
    ASSERT_TRUE(Wait([&] { return types.size() == 2; }));
    EXPECT_EQ(types, (std::vector{-68, 4}));
    EXPECT_EQ(scripts, 1);
    EXPECT_EQ(net.server_time(), 7);
    net.MainThreadUpdate(1.0 / 60);
    EXPECT_EQ(net.server_time(), 23);

    // A handler that goes while others are called is not called any more.
    net.UnRegCallBack(4, handler);
    net.RegCallBack(4, removes);
    net.RegCallBack(4, handler);
    server.Send(Header(4, 8, {1}));
    ASSERT_TRUE(Wait([&] { return net.server_time() == 8; }));
    EXPECT_EQ(types.size(), 2u);
}

TEST_P(UDPNetManagerThreads, ALateResultOfAnEarlierServerChangesNothing) {
    GameServer hanging(GetParam(), {.silent = true});
    GameServer server(GetParam());
    server.AnswerWith(AnswerPings);
    int failures = 0, successes = 0;
    const auto count = [&](bool success) { ++(success ? successes : failures); };
    net.DoConnect("localhost", hanging.Port(), count);
    net.DoConnect("localhost", server.Port(), count);
    ASSERT_TRUE(Wait([&] { return successes + failures == 2; }));
    EXPECT_EQ(successes, 1);
    Later(1501);
    ASSERT_TRUE(Wait([&] { return net.IsConnected(); }));
    net.CloseConnect();
    EXPECT_FALSE(net.IsConnected());
    Later(10'000);
    EXPECT_EQ(attempt, 0);
}

INSTANTIATE_TEST_SUITE_P(Speaks, UDPNetManagerThreads,
                         testing::Values(GameServer::Speaks::Tcp, GameServer::Speaks::WebSocket,
                                         GameServer::Speaks::Kcp));

struct UnreachableServerThreads : UDPNetManagerThreads {};

TEST_P(UnreachableServerThreads, IsGivenUpAfterAHundredAttempts) {
    int port = 0;
    {
        const GameServer gone(GetParam());
        port = gone.Port();
    }
    bool answered = false;
    net.DoConnect("127.0.0.1", port, [&](bool success) { answered = !success; });
    ASSERT_TRUE(Wait([&] { return answered; }));
    // An attempt has to end before the next one begins.
    ASSERT_TRUE(Wait([&] {
        Later(2001);
        return attempt == 100;
    }));
    ASSERT_TRUE(Wait([&] {
        Later(2001);
        return error_count > 0;
    }));
    EXPECT_EQ(error_count, 1);
    Later(100'000);
    EXPECT_EQ(attempt, 100);
}

INSTANTIATE_TEST_SUITE_P(Speaks, UnreachableServerThreads, testing::Values(GameServer::Speaks::Tcp));

}  // namespace
}  // namespace game
