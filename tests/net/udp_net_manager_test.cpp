#include "net/udp_net_manager.h"

#include <algorithm>
#include <gtest/gtest.h>
#include <thread>

#include "base/utils.h"
#include "engine/core/main_thread.h"
#include "net/connection_events.h"
#include "net/messages/account.h"
#include "net/messages/battle.h"
#include "net/messages/shared_records.h"
#include "net/socket_utils.h"
#include "tests/support/game_server.h"

namespace game {
namespace {

using test::GameServer;
using Step = UDPNetManager::NET_CHECK_STEP;
using Replies = std::vector<GameServer::Bytes>;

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

template <class T>
GameServer::Bytes Say(int32_t type, const T& record, int64_t time = 5000) {
    tolvi::ByteBuf buffer(tolvi::ByteBuf::GET_BIT_SIZE(record));
    buffer.Write(record);
    const engine::ByteView bytes = buffer.GetRaw();
    return Header(type, time, {bytes.begin(), bytes.end()});
}

template <class T>
S2C_GzipCompressedData Pack(const T& record) {
    tolvi::ByteBuf buffer(record.bit_length());
    record.write(buffer);
    return {.length = buffer.ReadableBytes(), .data = tolvi::Utils::ByteArrayToGZip(buffer.GetRaw())};
}

// The head of a request, taken apart without the client's code.
struct RequestHead {
    std::string token;  // as it travels, in Base64
    int32_t type = 0;
    int32_t client_version = 0;
    int32_t res_version = 0;

    explicit RequestHead(const GameServer::Message& message) {
        size_t at = 0;
        const auto number = [&] {
            uint32_t value = 0;
            for (int i = 0; i < 4; ++i) value = value << 8 | message.content.at(at++);
            return static_cast<int32_t>(value);
        };
        const int32_t length = number();
        for (int32_t i = 0; i < length; ++i) token += static_cast<char>(message.content.at(at++));
        type = number();
        client_version = number();
        res_version = number();
    }
};

Replies AnswerPings(const GameServer::Message& message) {
    return RequestHead(message).type == 105 ? Replies{Header(105, 5000)} : Replies();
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
        EVENT_DEFINE::SOCKET_EVENT_NET_WORK_RECONNECT.Listen(reconnects);
        EVENT_DEFINE::SOCKET_EVENT_NET_WORK_ERROR.Listen(errors);
        EVENT_DEFINE::SOCKET_SATBLE_CONNNETED.Listen(stables);
    }
    ~UDPNetManagerThreads() override {
        EVENT_DEFINE::SOCKET_EVENT_NET_WORK_RECONNECT.Ignore(reconnects);
        EVENT_DEFINE::SOCKET_EVENT_NET_WORK_ERROR.Ignore(errors);
        EVENT_DEFINE::SOCKET_SATBLE_CONNNETED.Ignore(stables);
        engine::MainThread::Clear();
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
    bool Connect(const GameServer& server) {
        bool connected = false;
        net.DoConnect("localhost", server.Port(), [&](bool success) { connected = success; });
        return Wait([&] { return connected; });
    }

    std::atomic<int> attempt = 0, error_count = 0, stable_count = 0;
    engine::Callback<void(int32_t, int32_t)> reconnects = [this](int32_t number, int32_t) {
        attempt = number;
    };
    engine::Callback<void(std::string)> errors = [this](std::string) { ++error_count; };
    engine::Callback<void(std::string, int32_t)> stables = [this](std::string, int32_t) {
        ++stable_count;
        net.Send(C2S_MESSAGE_TYPE::LOAD_CACHE_MESSAGES);
    };

    UDPNetManager net{UDPNetManager::Checks::ByHand, [] { return virtual_now.load(); }};
};

TEST_P(UDPNetManagerThreads, SignsAPlayerIn) {
    using namespace S2C_MESSAGE_TYPE;
    SocketUtils::SetToken("empty");
    SocketUtils::RES_VERSION = 7;
    const S2C_LoginFinish account{.user_id = 3, .source_name = "玩家"};
    const S2C_ServerList servers{.servers = {{.server_id = 1, .name = "一区"}}};
    const S2C_GameLogin pass{.session_id = 9, .token = "a pass"};
    const S2C_GetUserInfoVO player{.user = {.session_id = 9, .name = "玩家"}};

    GameServer server(GetParam());
    server.AnswerWith([&](const GameServer::Message& message) -> Replies {
        switch (RequestHead(message).type) {
            case 0:
                return {Say(0, account)};
            case 68:
                return {Say(68, servers)};
            case 4:
                return {Say(4, pass)};
            case 1:
                return {Say(1, player)};
        }
        return {};
    });

    bool is_in = false;
    const auto on = [&](int32_t type, const auto& expected, auto then) {
        net.RegCallBack(type, [expected, then](const S2C_MessageVO& message) {
            EXPECT_TRUE(engine::MainThread::IsCurrent());
            EXPECT_EQ(message.GetData<std::remove_cvref_t<decltype(expected)>>(), expected);
            then();
        });
    };
    on(LOGIN_FINISH, account, [&] { net.Send(C2S_MESSAGE_TYPE::GET_SERVER_LIST); });
    on(GET_SERVER_LIST, servers,
       [&] { net.Send(C2S_MESSAGE_TYPE::GAME_LOGIN, C2S_GameLoginVO{.user_id = 3, .server_id = 1}); });
    on(GAME_LOGIN, pass, [&] {
        SocketUtils::SetToken(pass.token);
        net.Send(C2S_MESSAGE_TYPE::GET_USER_DATA, C2S_GetUserInfo{.user_id = 3, .server_id = 1});
    });
    on(GET_USER_DATA, player, [&] { is_in = true; });
    net.MustBeConnet("localhost", server.Port(),
                     [&](bool) { net.Send(C2S_MESSAGE_TYPE::LOGIN, C2S_ChannelLoginVO{.login_id = "me"}); });
    ASSERT_TRUE(Wait([&] { return is_in; }));

    const struct {
        int32_t type;
        const char* token;
    } expected[] = {{0, "ZW1wdHk="}, {68, "ZW1wdHk="}, {4, "ZW1wdHk="}, {1, "YSBwYXNz"}};
    const std::vector<GameServer::Message> messages = server.Messages();
    ASSERT_EQ(messages.size(), std::size(expected));
    for (size_t i = 0; i < messages.size(); ++i) {
        const RequestHead request(messages[i]);
        EXPECT_EQ(request.type, expected[i].type);
        EXPECT_EQ(request.token, expected[i].token);
        EXPECT_EQ(request.client_version, 1782291616);
        EXPECT_EQ(request.res_version, 7);
        EXPECT_TRUE(messages[i].intact);
    }
    SocketUtils::SetToken("empty");
}

// What a battle hears, and how it asks for the frames that it has missed.
TEST_P(UDPNetManagerThreads, CarriesTheFramesOfABattle) {
    using namespace S2C_MESSAGE_TYPE;
    const auto frame = [](int32_t number) {
        return D2D_SyncFrameAction{.frame_index = number, .actions = {{.session_id = number * 10}}};
    };
    GameServer server(GetParam());
    server.AnswerWith([&](const GameServer::Message& message) -> Replies {
        switch (RequestHead(message).type) {
            case 203:
                return {Say(203, Pack(S2C_ReadyFinishData{.reandom_seed = 77, .all_frame = {frame(1)}})),
                        Say(200, frame(2)), Say(200, frame(5))};
            case 218:
                return {Say(218, Pack(S2C_FrameSupplement{.frames = {frame(3), frame(4)}}))};
        }
        return {};
    });

    std::vector<D2D_SyncFrameAction> frames;
    net.RegCallBack(READY_FINISH, [&](const S2C_MessageVO& message) {
        const auto ready =
            SocketUtils::ReadClassDataByGzip<S2C_ReadyFinishData>(message.GetData<S2C_GzipCompressedData>());
        EXPECT_EQ(ready.reandom_seed, 77);
        frames = ready.all_frame;
    });
    net.RegCallBack(SYNC_PLAYER_ACTION, [&](const S2C_MessageVO& message) {
        const auto& next = message.GetData<D2D_SyncFrameAction>();
        const int32_t missing = frames.back().frame_index + 1;
        if (next.frame_index > missing) {
            net.Send(C2S_MESSAGE_TYPE::BATTLE_FRAME_SUPPLEMENT, C2S_FrameSupplement{.start_frame = missing});
        } else {
            frames.push_back(next);
        }
    });
    net.RegCallBack(BATTLE_FRAME_SUPPLEMENT, [&](const S2C_MessageVO& message) {
        const auto missed =
            SocketUtils::ReadClassDataByGzip<S2C_FrameSupplement>(message.GetData<S2C_GzipCompressedData>());
        frames.insert(frames.end(), missed.frames.begin(), missed.frames.end());
    });
    ASSERT_TRUE(Connect(server));
    net.Send(C2S_MESSAGE_TYPE::READY_FINISH);
    ASSERT_TRUE(Wait([&] { return frames.size() == 4; }));
    EXPECT_EQ(frames, (std::vector{frame(1), frame(2), frame(3), frame(4)}));
}

TEST_P(UDPNetManagerThreads, NoticesASilentServerAndComesBack) {
    auto server = std::make_unique<GameServer>(GetParam());
    server->AnswerWith(AnswerPings);
    const int port = server->Port();
    net.Send(C2S_MESSAGE_TYPE::GET_SERVER_LIST);  // nobody is there to hear it
    int connections = 0;
    net.MustBeConnet("localhost", port, [&](bool) { ++connections; });
    ASSERT_TRUE(Wait([&] { return connections == 1; }));
    EXPECT_FALSE(net.IsConnected());  // before its first word

    Later(1501);
    ASSERT_TRUE(Wait([&] { return stable_count == 1; }));
    EXPECT_TRUE(net.IsConnected());
    EXPECT_EQ(net.server_time(), 5000);
    ASSERT_TRUE(Wait([&] { return net.LastSendMessageTime() == 5000; }));
    net.SetLastSendMessageTime(1);

    // To a server that answers there is nothing to connect.
    int repeated = 0;
    net.DoConnect("localhost", port, [&](bool success) { repeated += success; });
    ASSERT_TRUE(Wait([&] { return repeated == 1; }));
    EXPECT_EQ(server->Connections(), 1);

    server->AnswerWith({});
    Later(1501);
    EXPECT_EQ(net.network_check_state(), Step::CHECK_PONG);
    EXPECT_EQ(net.LastSendMessageTime(), 1);  // a ping is nothing that the player does
    ASSERT_TRUE(Wait([&] { return server->Messages().size() == 3; }));  // it's out before the connection ends
    Later(2001);
    EXPECT_EQ(net.network_check_state(), Step::RETRY);
    server->AnswerWith(AnswerPings);
    Later(500);
    EXPECT_EQ(attempt, 1);
    ASSERT_TRUE(Wait([&] { return net.network_check_state() == Step::CHECK_PING; }));
    Later(1501);
    ASSERT_TRUE(Wait([&] { return stable_count == 2; }));
    EXPECT_EQ(connections, 1);
    ASSERT_TRUE(Wait([&] { return server->Messages().size() == 5; }));
    std::vector<int32_t> types;
    for (const GameServer::Message& message : server->Messages()) types.push_back(RequestHead(message).type);
    EXPECT_EQ(types, (std::vector{105, 1763, 105, 105, 1763}));
}

// Over a slow line the answer to a ping comes behind all that the server has said before.
TEST_P(UDPNetManagerThreads, AServerThatIsStillSpeakingIsThere) {
    if (GetParam() == GameServer::Speaks::Kcp) GTEST_SKIP() << "KCP can't tell";
    GameServer server(GetParam());
    ASSERT_TRUE(Connect(server));
    Later(1501);
    for (int64_t word = 1; word < 6; ++word) {
        server.Send(Header(4, word));
        ASSERT_TRUE(Wait([&] { return net.server_time() == word; }));
        Later(1500);
        EXPECT_EQ(net.network_check_state(), Step::CHECK_PONG);
    }
    server.Send(Header(105, 5000));
    ASSERT_TRUE(Wait([&] { return net.network_check_state() == Step::CHECK_PING; }));
    EXPECT_EQ(net.net_lag_time(), 7500);
    Later(1501);
    Later(2001);
    EXPECT_EQ(net.network_check_state(), Step::RETRY) << "it has said all";
}

TEST_P(UDPNetManagerThreads, KnowsWhetherTheServerHasHadTimeToAnswer) {
    GameServer server(GetParam());
    ASSERT_TRUE(Connect(server));
    const auto ping = [&](int pings) {
        Later(1501);
        const auto is_ping = [](const GameServer::Message& message) {
            return RequestHead(message).type == 105;
        };
        return Wait([&] { return std::ranges::count_if(server.Messages(), is_ping) == pings; });
    };
    ASSERT_TRUE(ping(1));
    const int64_t moment = net.Moment();
    server.Send(Header(105, 1));
    const auto is_answered = [&] { return net.network_check_state() == Step::CHECK_PING; };
    ASSERT_TRUE(Wait([&] { return net.Moment() == moment + 1 && is_answered(); }));
    EXPECT_FALSE(net.HasHadTime(moment)) << "this ping was sent before";

    // The answer counts as in time, though the network has also heard what came behind it.
    bool is_late = true;
    net.RegCallBack(4, [&](const S2C_MessageVO&) { is_late = net.HasHadTime(moment); });
    ASSERT_TRUE(ping(2));
    server.Send(Header(4, 2));
    server.Send(Header(105, 2));
    ASSERT_TRUE(Wait([&] { return net.HasHadTime(moment); }));
    EXPECT_FALSE(is_late);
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
    ASSERT_TRUE(Connect(server));
    net.Send(C2S_MESSAGE_TYPE::GET_SERVER_LIST);  // by which a KCP server knows its client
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

TEST_P(UDPNetManagerThreads, SendsRequestsThatOnlyATableKnows) {
    GameServer server(GetParam());
    const auto asked = [&](int32_t type) {
        return std::ranges::count(server.Messages(), type, [](const GameServer::Message& message) {
            return RequestHead(message).type;
        });
    };
    ASSERT_TRUE(Connect(server));
    constexpr int32_t purchases[] = {1164, 987654};  // of the first the schema knows no record
    for (const int32_t purchase : purchases) net.SendById(purchase, C2S_IntHolder{.int_value = 3});
    EXPECT_TRUE(Wait([&] {
        return std::ranges::all_of(purchases, [&](int32_t purchase) { return asked(purchase) == 1; });
    }));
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

    // What the server of before still says does not count either.
    int told = 0;
    net.RegCallBack(4, [&](const S2C_MessageVO&) { ++told; });
    GameServer next(GetParam());
    net.DoConnect("localhost", next.Port(), count);
    server.Send(Header(4, 6000, {1}));
    ASSERT_TRUE(Wait([&] { return successes == 2; }));
    EXPECT_EQ(told, 0);
    EXPECT_EQ(net.server_time(), 5000);

    net.CloseConnect();
    EXPECT_FALSE(net.IsConnected());
    Later(10'000);
    EXPECT_EQ(attempt, 0);
}

TEST_P(UDPNetManagerThreads, EveryThreadMaySend) {
    GameServer server(GetParam());
    server.AnswerWith(AnswerPings);
    ASSERT_TRUE(Connect(server));
    std::vector<std::thread> threads;
    for (int thread = 0; thread < 2; ++thread) {
        threads.emplace_back([&] {
            for (int i = 0; i < 100; ++i) net.Send(C2S_MESSAGE_TYPE::SYNC_PLAYER_ACTION, C2S_SyncAction());
        });
    }
    threads.emplace_back([&] {
        for (int i = 0; i < 100; ++i) Later(20);  // time for one ping
    });
    for (int i = 0; i < 100; ++i) {
        SocketUtils::SetToken(i % 2 ? "one" : "another");
        net.MainThreadUpdate(0.02);
    }
    for (std::thread& thread : threads) thread.join();
    SocketUtils::SetToken("empty");

    const auto count = [&] {
        int actions = 0;
        for (const GameServer::Message& message : server.Messages()) {
            actions += RequestHead(message).type == 200;
        }
        return actions;
    };
    ASSERT_TRUE(Wait([&] { return count() == 200; }));
    for (const GameServer::Message& message : server.Messages()) EXPECT_TRUE(message.intact);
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

TEST_P(UnreachableServerThreads, AnUnknownTransportIsAFailure) {
    const GameServer server(GetParam());
    net.NETWORK_TYPE = static_cast<tolvi::NetWorkType>(3);
    bool failed = false;
    net.DoConnect("localhost", server.Port(), [&](bool success) { failed = !success; });
    EXPECT_TRUE(Wait([&] { return failed; }));
}

// Whoever hears that the connection is in trouble may do something about it.
TEST_P(UnreachableServerThreads, LeavesItToWhoeverActsMeanwhile) {
    GameServer server(GetParam());
    server.AnswerWith(AnswerPings);
    int port = 0;
    {
        const GameServer gone(GetParam());
        port = gone.Port();
    }
    bool closes = true, connected = false;
    const engine::Callback<void(int32_t, int32_t)> on_retry = [&](int32_t, int32_t) {
        if (closes) net.CloseConnect();
        throw std::runtime_error("a handler that fails");
    };
    const engine::Callback<void(std::string)> on_error = [&](std::string) {
        net.DoConnect("localhost", server.Port(), [&](bool success) { connected = success; });
    };
    EVENT_DEFINE::SOCKET_EVENT_NET_WORK_RECONNECT.Listen(on_retry);
    EVENT_DEFINE::SOCKET_EVENT_NET_WORK_ERROR.Listen(on_error);

    const auto fail = [&] {
        bool failed = false;
        net.DoConnect("127.0.0.1", port, [&](bool success) { failed = !success; });
        return Wait([&] { return failed; });
    };
    ASSERT_TRUE(fail());
    Later(2001);
    EXPECT_EQ(attempt, 1);
    for (int i = 0; i < 10; ++i) Later(2001);
    EXPECT_EQ(attempt, 1);  // it was closed

    closes = false;
    ASSERT_TRUE(fail());
    ASSERT_TRUE(Wait([&] {
        if (error_count == 0) Later(2001);
        return connected;
    }));
    Later(1501);
    EXPECT_TRUE(Wait([&] { return net.IsConnected(); }));
    EVENT_DEFINE::SOCKET_EVENT_NET_WORK_RECONNECT.Ignore(on_retry);
    EVENT_DEFINE::SOCKET_EVENT_NET_WORK_ERROR.Ignore(on_error);
}

INSTANTIATE_TEST_SUITE_P(Speaks, UnreachableServerThreads, testing::Values(GameServer::Speaks::Tcp));

// In real time: nothing but KCP's own timers can bring this message through.
TEST(KcpTimersThreads, ALostRequestNeedsNoOtherTraffic) {
    engine::MainThread::Claim();
    GameServer server(GameServer::Speaks::Kcp, {.network = {.lost = 0.5}});  // also the first datagram
    UDPNetManager net(UDPNetManager::Checks::ByHand);                        // no pings
    bool connected = false;
    net.DoConnect("127.0.0.1", server.Port(), [&](bool success) { connected = success; });
    for (int i = 0; i < 1000 && !connected; ++i) {
        engine::MainThread::Pump();
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    net.Send(C2S_MESSAGE_TYPE::GET_SERVER_LIST);
    for (int i = 0; i < 1000 && server.Messages().empty(); ++i) {
        std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }
    ASSERT_EQ(server.Messages().size(), 1u);
    EXPECT_EQ(RequestHead(server.Messages()[0]).type, 68);
    EXPECT_EQ(server.Connections(), 1);
}

}  // namespace
}  // namespace game
