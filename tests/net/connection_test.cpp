#include <condition_variable>
#include <gtest/gtest.h>

#include "base/serialization/byte_buf.h"
#include "engine/core/deferred_free.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "net/message_trailer.h"
#include "net/net_work_instance.h"
#include "tests/support/game_server.h"

namespace tolvi {
namespace {

using namespace std::chrono_literals;
using engine::Bytes;
using test::GameServer;
using Speaks = GameServer::Speaks;

NetWorkType TypeFor(Speaks speaks) {
    return speaks == Speaks::Tcp   ? NetWorkType::Tcp
           : speaks == Speaks::Kcp ? NetWorkType::Kcp
                                   : NetWorkType::WebSocket;
}

Bytes Text(std::string_view text) {
    return {text.begin(), text.end()};
}

std::vector<Bytes> Echo(const GameServer::Message& message) {
    return std::vector<Bytes>{message.content};
}

// Whoever holds a connection. The test's own thread is the main thread.
class Owner {
  public:
    // KCP takes the first address of a name, which may be one of IPv6, where the test server is not.
    explicit Owner(Speaks speaks, std::chrono::milliseconds patience = 15s)
        : host_(speaks == Speaks::Kcp ? "127.0.0.1" : "localhost") {
        const auto received = [this](ByteBuf message) {
            const std::lock_guard lock(mutex_);
            messages_.push_back(message.GetSafeBytes());
            if (on_message) on_message(messages_.back());
        };
        const auto failed = [this](const std::string& problem) {
            const std::lock_guard lock(mutex_);
            problems_.push_back(problem);
        };
        const auto now = [] { return int64_t{1000}; };
        network = MakeNetWork(TypeFor(speaks), {received, failed, now, "test connection", patience});
    }
    ~Owner() { network->Stop(); }

    // Answers false when it never happens.
    template <class Condition>
    bool Wait(Condition condition) {
        for (const auto end = std::chrono::steady_clock::now() + 1min; !condition();) {
            if (std::chrono::steady_clock::now() > end) return false;
            std::this_thread::sleep_for(500us);
            engine::MainThread::Pump();
        }
        return true;
    }

    void Connect(int port, const std::string& host = {}) {
        network->Connect(host.empty() ? host_ : host, port,
                         [results = results_](bool connected) { results->push_back(connected); });
    }
    bool ConnectAndWait(int port, const std::string& host = {}) {
        Connect(port, host);
        Wait([&] { return !Results().empty(); });
        return Results() == std::vector{true};
    }

    void Send(const Bytes& content) {
        ByteBuf message(static_cast<int32_t>(content.size()) + MessageTrailer::size);
        message.WriteBytes(engine::ByteView(content));
        network->Send(std::move(message));
    }

    const std::vector<bool>& Results() const { return *results_; }
    std::vector<Bytes> Messages() {
        const std::lock_guard lock(mutex_);
        return messages_;
    }
    std::vector<std::string> Problems() {
        const std::lock_guard lock(mutex_);
        return problems_;
    }

    std::shared_ptr<NetWorkInstance> network;
    std::function<void(const Bytes&)> on_message;  // on the network thread

  private:
    const std::string host_;
    // A result may come after its owner is gone.
    std::shared_ptr<std::vector<bool>> results_ = std::make_shared<std::vector<bool>>();
    std::mutex mutex_;
    std::vector<Bytes> messages_;
    std::vector<std::string> problems_;
};

class EachTransportThreads : public testing::TestWithParam<Speaks> {};

std::string NameOf(const testing::TestParamInfo<Speaks>& info) {
    return info.param == Speaks::Tcp ? "Tcp" : info.param == Speaks::Kcp ? "Kcp" : "WebSocket";
}

INSTANTIATE_TEST_SUITE_P(, EachTransportThreads, testing::Values(Speaks::Tcp, Speaks::WebSocket, Speaks::Kcp),
                         NameOf);

TEST_P(EachTransportThreads, CarriesMessagesBothWays) {
    GameServer server(GetParam());
    server.AnswerWith(Echo);
    Owner owner(GetParam());
    ASSERT_TRUE(owner.ConnectAndWait(server.Port()));
    EXPECT_TRUE(owner.network->IsRunning());

    std::vector<Bytes> sent;
    for (size_t size : {1, 23, 1152, 1153, 70'000, 250'000}) {
        sent.push_back(Bytes(size));
        for (size_t i = 0; i < size; ++i) sent.back()[i] = static_cast<uint8_t>(i * i >> 4);
    }
    for (const Bytes& message : sent) owner.Send(message);
    ASSERT_TRUE(owner.Wait([&] { return owner.Messages().size() == sent.size(); }));
    EXPECT_TRUE(owner.Messages() == sent);

    const std::vector<GameServer::Message> arrived = server.Messages();
    ASSERT_EQ(arrived.size(), sent.size());
    for (size_t i = 0; i < sent.size(); ++i) {
        EXPECT_TRUE(arrived[i].content == sent[i]);
        EXPECT_TRUE(arrived[i].intact);
        EXPECT_EQ(arrived[i].stamp, 1001 + static_cast<int64_t>(i));
    }
    EXPECT_TRUE(owner.Problems().empty());
}

// Also when the first one is sent while the network's thread is busy with a message.
TEST_P(EachTransportThreads, KeepsTheOrderInWhichThreadsSend) {
    GameServer server(GetParam());
    server.AnswerWith([](const GameServer::Message& message) {
        return message.content == Text("hello") ? Echo(message) : std::vector<Bytes>();
    });
    Owner owner(GetParam());
    owner.on_message = [&](const Bytes&) {
        owner.Send(Text("first"));
        std::thread([&] { owner.Send(Text("second")); }).join();
    };
    ASSERT_TRUE(owner.ConnectAndWait(server.Port()));
    owner.Send(Text("hello"));
    ASSERT_TRUE(owner.Wait([&] { return server.Messages().size() == 3; }));
    EXPECT_EQ(server.Messages()[1].content, Text("first"));
    EXPECT_EQ(server.Messages()[2].content, Text("second"));
}

// Otherwise nothing that tables give up would ever be freed again.
TEST_P(EachTransportThreads, LetsGoOfWhatItsOwnerFoundInTables) {
    struct Item {
        std::atomic<int>& freed;
        ~Item() { ++freed; }
    };
    GameServer server(GetParam());
    server.AnswerWith(Echo);
    Owner owner(GetParam());
    owner.on_message = [](const Bytes&) { engine::DeferredFree::Hold(); };
    ASSERT_TRUE(owner.ConnectAndWait(server.Port()));
    owner.Send(Text("a"));
    ASSERT_TRUE(owner.Wait([&] { return !owner.Messages().empty(); }));
    std::atomic<int> freed = 0;
    engine::DeferredFree::Free(new Item{freed});
    EXPECT_TRUE(owner.Wait([&] {
        engine::DeferredFree::Rest();
        return freed == 1;
    }));
}

TEST_P(EachTransportThreads, AMessageThatCannotBeReadCostsOnlyItself) {
    engine::LogCapture log;
    GameServer server(GetParam());
    server.AnswerWith([](const GameServer::Message&) { return std::vector{Text("bad"), Text("good")}; });
    Owner owner(GetParam());
    owner.on_message = [](const Bytes& message) {
        if (message == Text("bad")) engine::Throw(engine::ErrorKind::EndOfData, "cut off");
    };
    ASSERT_TRUE(owner.ConnectAndWait(server.Port()));
    owner.Send(Text("hello"));
    ASSERT_TRUE(owner.Wait([&] { return owner.Messages().size() == 2; }));
    owner.Send(Text("hello"));
    ASSERT_TRUE(owner.Wait([&] { return owner.Messages().size() == 4; }));
    EXPECT_TRUE(owner.network->IsRunning());
    EXPECT_EQ(log.Count(engine::LogLevel::Error, "cut off"), 2);
}

TEST_P(EachTransportThreads, TellsNothingAfterStop) {
    GameServer server(GetParam());
    Owner owner(GetParam());
    ASSERT_TRUE(owner.ConnectAndWait(server.Port()));
    owner.Send(Text("hello"));
    ASSERT_TRUE(owner.Wait([&] { return !server.Messages().empty(); }));
    for (int i = 0; i < 100; ++i) server.Send(Text("flood"));
    ASSERT_TRUE(owner.Wait([&] { return !owner.Messages().empty(); }));
    owner.network->Stop();
    EXPECT_FALSE(owner.network->IsRunning());
    const size_t told = owner.Messages().size();
    server.Send(Text("late"));
    owner.Send(Text("late"));
    std::this_thread::sleep_for(30ms);
    EXPECT_EQ(owner.Messages().size(), told);
    EXPECT_TRUE(owner.Problems().empty());
    EXPECT_EQ(server.Messages().size(), 1u);
}

TEST_P(EachTransportThreads, AStopWhileConnectingAnswersFalseOnce) {
    GameServer server(GetParam());
    Owner owner(GetParam());
    owner.Connect(server.Port());
    owner.network->Stop();
    ASSERT_TRUE(owner.Wait([&] { return !owner.Results().empty(); }));

    // It may even have connected: the owner changed its mind before it heard of that.
    Owner late(GetParam());
    late.Connect(server.Port());
    std::this_thread::sleep_for(30ms);
    late.network->Stop();
    ASSERT_TRUE(late.Wait([&] { return !late.Results().empty(); }));
    std::this_thread::sleep_for(10ms);
    owner.Wait([] { return true; });
    EXPECT_EQ(owner.Results(), std::vector{false});
    EXPECT_EQ(late.Results(), std::vector{false});
    EXPECT_TRUE(late.Problems().empty());
}

TEST_P(EachTransportThreads, ReportsAFailedLookup) {
    Owner owner(GetParam());
    // Too long for a name, so that no name server is asked.
    EXPECT_FALSE(owner.ConnectAndWait(80, std::string(70, 'x')));
    EXPECT_EQ(owner.Results(), std::vector{false});
    EXPECT_EQ(owner.Problems().size(), 1u);
}

TEST_P(EachTransportThreads, SeveralThreadsMaySendAtOnce) {
    GameServer server(GetParam());
    Owner owner(GetParam());
    ASSERT_TRUE(owner.ConnectAndWait(server.Port()));
    std::vector<std::thread> threads;
    for (int thread = 0; thread < 3; ++thread) {
        threads.emplace_back([&, thread] {
            for (int i = 0; i < 200; ++i)
                owner.Send(Bytes(static_cast<size_t>(100 * thread + 1), static_cast<uint8_t>(i)));
        });
    }
    for (std::thread& thread : threads) thread.join();
    ASSERT_TRUE(owner.Wait([&] { return server.Messages().size() == 600; }));
    std::map<size_t, uint8_t> next;
    int64_t stamp = 1000;
    for (const GameServer::Message& message : server.Messages()) {
        EXPECT_TRUE(message.intact);
        EXPECT_EQ(message.stamp, ++stamp);
        EXPECT_EQ(message.content.front(), next[message.content.size()]++);
    }
}

class StreamThreads : public testing::TestWithParam<Speaks> {};

INSTANTIATE_TEST_SUITE_P(, StreamThreads, testing::Values(Speaks::Tcp, Speaks::WebSocket), NameOf);

TEST_P(StreamThreads, PutsTogetherWhatArrivesInPieces) {
    GameServer server(GetParam());
    Owner owner(GetParam());
    ASSERT_TRUE(owner.ConnectAndWait(server.Port()));
    server.Dribble(1);
    server.Send(Text("one byte at a time"));
    server.Send(Text("x"));
    ASSERT_TRUE(owner.Wait([&] { return owner.Messages().size() == 2; }));
    EXPECT_EQ(owner.Messages()[0], Text("one byte at a time"));
}

TEST_P(StreamThreads, WhatWasSentBeforeAStopArrives) {
    GameServer server(GetParam());
    for (size_t round = 1; round <= 15; ++round) {
        Owner owner(GetParam());
        ASSERT_TRUE(owner.ConnectAndWait(server.Port()));
        owner.Send(Text("first"));
        std::this_thread::sleep_for(10us * round);  // it is being written, or just was
        owner.Send(Text("last"));
        owner.network->Stop();
        ASSERT_TRUE(owner.Wait([&] { return server.Messages().size() == 2 * round; }));
        EXPECT_TRUE(owner.Problems().empty());
    }
}

TEST_P(StreamThreads, NoticesThatTheServerIsGone) {
    GameServer server(GetParam());
    Owner owner(GetParam());
    ASSERT_TRUE(owner.ConnectAndWait(server.Port()));
    server.Disconnect();
    ASSERT_TRUE(owner.Wait([&] { return !owner.network->IsRunning(); }));
    EXPECT_TRUE(owner.Wait([&] { return owner.Problems().size() == 1; }));
    EXPECT_EQ(owner.Results(), std::vector{true});
}

TEST_P(StreamThreads, AServerThatDoesNotReadNeverHoldsUpTheSender) {
    GameServer server(GetParam());
    Owner owner(GetParam());
    ASSERT_TRUE(owner.ConnectAndWait(server.Port()));
    server.SetReading(false);
    const Bytes message(100'000);
    std::chrono::nanoseconds longest{0};
    while (owner.network->IsRunning()) {
        const auto start = std::chrono::steady_clock::now();
        owner.Send(message);
        longest = std::max<std::chrono::nanoseconds>(longest, std::chrono::steady_clock::now() - start);
        std::this_thread::sleep_for(100us);
    }
    EXPECT_LT(longest, 1s);
    EXPECT_TRUE(owner.Wait([&] { return owner.Problems().size() == 1; }));
}

TEST(TcpThreads, ReportsARefusedConnection) {
    const int free_port = GameServer(Speaks::Tcp).Port();
    Owner owner(Speaks::Tcp);
    EXPECT_FALSE(owner.ConnectAndWait(free_port));
    EXPECT_EQ(owner.Results(), std::vector{false});
    EXPECT_EQ(owner.Problems().size(), 1u);
}

TEST(WebSocketThreads, ASilentServerIsGivenUp) {
    GameServer server(Speaks::WebSocket, {.silent = true});
    Owner owner(Speaks::WebSocket, 50ms);
    EXPECT_FALSE(owner.ConnectAndWait(server.Port()));
    EXPECT_EQ(owner.Results(), std::vector{false});
    EXPECT_EQ(owner.Problems().size(), 1u);
}

TEST(WebSocketThreads, TrustsOnlyACertificateForThisHostFromAKnownIssuer) {
    const struct {
        const char* what;
        GameServer::Habits habits;
        const char* host;
        bool connects;
    } cases[] = {
        {"the right one", {}, "localhost", true},
        {"for another name", {.host = "elsewhere.test"}, "localhost", false},
        {"for the name, not the address", {}, "127.0.0.1", false},
        {"from nobody known", {.stranger = true}, "localhost", false},
    };
    for (const auto& [what, habits, host, connects] : cases) {
        GameServer server(Speaks::WebSocket, habits);
        Owner owner(Speaks::WebSocket);
        EXPECT_EQ(owner.ConnectAndWait(server.Port(), host), connects) << what;
        owner.Send(Text("token"));
        if (connects) owner.Wait([&] { return !server.Messages().empty(); });
        std::this_thread::sleep_for(10ms);
        EXPECT_EQ(server.Messages().size(), connects ? 1u : 0u) << what;
    }
}

TEST(WebSocketThreads, TakesTextAndFragmentsAndSaysGoodbye) {
    GameServer server(Speaks::WebSocket);
    Owner owner(Speaks::WebSocket);
    ASSERT_TRUE(owner.ConnectAndWait(server.Port()));
    server.SendRaw(GameServer::WebSocketFrame(1, true, Text("as text")));
    server.SendRaw(GameServer::WebSocketFrame(2, false, Text("in ")));
    server.SendRaw(GameServer::WebSocketFrame(9, true, Text("still there?")));
    server.SendRaw(GameServer::WebSocketFrame(0, true, Text("two")));
    server.Send({});
    ASSERT_TRUE(owner.Wait([&] { return owner.Messages().size() == 3; }));
    EXPECT_EQ(owner.Messages(), (std::vector{Text("as text"), Text("in two"), Bytes()}));

    owner.Send(Text("last"));
    owner.network->Stop();
    ASSERT_TRUE(owner.Wait([&] { return !server.Farewell().empty(); }));
    EXPECT_EQ(server.Farewell(), "\x03\xe8Normal Closure");
    EXPECT_EQ(server.Messages().size(), 1u);
}

// In real time: the rest of KCP is tested on a clock that is passed in.
TEST(KcpThreads, GetsThroughABadNetwork) {
    GameServer server(Speaks::Kcp, {.network = {.lost = 0.2, .doubled = 0.1, .delay = 5, .jitter = 10}});
    server.AnswerWith(Echo);
    Owner owner(Speaks::Kcp);
    ASSERT_TRUE(owner.ConnectAndWait(server.Port()));
    std::vector<Bytes> sent;
    for (int i = 0; i < 200; ++i) sent.push_back(Bytes(static_cast<size_t>(i + 1), static_cast<uint8_t>(i)));
    for (const Bytes& message : sent) {
        owner.Send(message);
        std::this_thread::sleep_for(1ms);
    }
    ASSERT_TRUE(owner.Wait([&] { return owner.Messages().size() == sent.size(); }));
    EXPECT_TRUE(owner.Messages() == sent);
}

TEST(KcpThreads, EndsWhenTheServerIsGone) {
    auto server = std::make_unique<GameServer>(Speaks::Kcp);
    Owner owner(Speaks::Kcp);
    ASSERT_TRUE(owner.ConnectAndWait(server->Port()));
    server.reset();
    owner.Send(Text("hello"));
    EXPECT_TRUE(owner.Wait([&] { return owner.Problems().size() == 1; }));
    EXPECT_FALSE(owner.network->IsRunning());
}

TEST(ConnectionUntrusted, EndsOrSkipsButNeverHarms) {
    const Bytes eight_megabytes(8 << 20);
    const auto prefix = [](uint32_t length) {
        return Bytes{static_cast<uint8_t>(length >> 24), static_cast<uint8_t>(length >> 16),
                     static_cast<uint8_t>(length >> 8), static_cast<uint8_t>(length)};
    };
    const struct {
        const char* what;
        Speaks speaks;
        Bytes bytes;
        bool survives;
    } cases[] = {
        {"an empty frame", Speaks::Tcp, prefix(0), false},
        {"a negative length", Speaks::Tcp, prefix(0xffffffff), false},
        {"one byte too long", Speaks::Tcp, prefix((8 << 20) + 1), false},
        {"no WebSocket frame", Speaks::WebSocket, Text("garbage"), false},
        {"one byte too long", Speaks::WebSocket, GameServer::WebSocketFrame(2, true, Bytes((8 << 20) + 1)),
         false},
        {"no KCP", Speaks::Kcp, Text("garbage that is long enough for a header"), true},
        {"an empty datagram", Speaks::Kcp, {}, true},
    };
    for (const auto& [what, speaks, bytes, survives] : cases) {
        GameServer server(speaks);
        Owner owner(speaks);
        ASSERT_TRUE(owner.ConnectAndWait(server.Port()));
        owner.Send(Text("hello"));
        ASSERT_TRUE(owner.Wait([&] { return !server.Messages().empty(); }));
        server.SendRaw(bytes);
        server.Send(Text("good"));
        ASSERT_TRUE(owner.Wait([&] { return !owner.Messages().empty() || !owner.network->IsRunning(); }))
            << what;
        EXPECT_EQ(owner.network->IsRunning(), survives) << what;
        EXPECT_EQ(owner.Messages().size(), survives ? 1u : 0u) << what;
    }

    // The longest message that may come, and one that ends too early.
    GameServer server(Speaks::Tcp);
    Owner owner(Speaks::Tcp);
    ASSERT_TRUE(owner.ConnectAndWait(server.Port()));
    server.Send(eight_megabytes);
    ASSERT_TRUE(owner.Wait([&] { return owner.Messages().size() == 1; }));
    EXPECT_TRUE(owner.Messages()[0] == eight_megabytes);
    server.SendRaw(prefix(100));
    server.SendRaw(Text("cut"));
    std::this_thread::sleep_for(10ms);
    server.Disconnect();
    ASSERT_TRUE(owner.Wait([&] { return !owner.network->IsRunning(); }));
    EXPECT_EQ(owner.Messages().size(), 1u);
}

}  // namespace
}  // namespace tolvi
