#include <algorithm>
#include <atomic>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ip/udp.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/write.hpp>
#include <chrono>
#include <gtest/gtest.h>
#include <string>
#include <thread>
#include <tuple>
#include <vector>

#include "net/messages/account.h"
#include "tests/support/allocations.h"
#include "tests/support/guest.h"
#include "tools/far_end/peer_kcp.h"
#include "tools/local_server/local_server.h"
#include "tools/pack_content/sample_content.h"

namespace game {
namespace {

namespace asio = boost::asio;
using Speaks = far_end::GameServer::Speaks;

// Somebody who speaks to a port without having signed in. He goes on until the server lets go of him.
void Shout(int port, Speaks speaks, const std::string& bytes) {
    boost::system::error_code ignored;
    asio::io_context context;
    asio::ssl::context tls(asio::ssl::context::tls_client);
    asio::ssl::stream<asio::ip::tcp::socket> stream(context, tls);
    asio::ip::tcp::socket& socket = stream.next_layer();
    socket.connect({asio::ip::address_v4::loopback(), static_cast<uint16_t>(port)}, ignored);
    const auto shout = [&](auto& out) {
        char answer[1000];
        asio::write(out, asio::buffer(bytes), ignored);
        socket.shutdown(asio::socket_base::shutdown_send, ignored);
        for (ignored = {}; !ignored;) out.read_some(asio::buffer(answer), ignored);
    };
    if (speaks == Speaks::WebSocket) {
        stream.handshake(asio::ssl::stream_base::client, ignored);
        shout(stream);
    } else {
        shout(socket);
    }
}

// Says this, and nothing more: what he has heard when the server lets go of him.
std::string WaitForEnd(int port, const std::string& bytes) {
    boost::system::error_code end;
    asio::io_context context;
    asio::ip::tcp::socket socket(context);
    socket.connect({asio::ip::address_v4::loopback(), static_cast<uint16_t>(port)});
    asio::write(socket, asio::buffer(bytes), end);
    std::string heard;
    asio::read(socket, asio::dynamic_buffer(heard), end);
    return heard;
}

TEST(StrangersUntrusted, FillNoMemory) {
    constexpr size_t long_one = 10'000'000, most = 20'000'000;
    LocalServer server({.packed = &SampleContent()});
    const std::string message = std::string("\0\x98\x96\x80", 4) + std::string(long_one, 'a');
    const std::string post = "POST /uc/account/quick HTTP/1.1\r\nContent-Length: 10000000\r\n\r\n" + message;
    const size_t before = test::HeldMemory();
    for (int times = 0; times < 60; ++times) {
        Shout(server.Game().Port(), Speaks::Tcp, message);
        Shout(server.Chat().Wire().Port(), Speaks::Tcp, message);
        Shout(server.Http().Port(), Speaks::Tcp, post);
    }
    EXPECT_LT(test::HeldMemory(), before + most);
    Guest anna(server, "anna");
    EXPECT_EQ(anna.Ask(C2S_MESSAGE_TYPE::GET_SERVER_LIST, S2C_MESSAGE_TYPE::GET_SERVER_LIST).servers.size(),
              1u);
}

TEST(StrangersUntrusted, EndNoServerByALengthThatIsNone) {
    far_end::GameServer server(Speaks::WebSocket);
    const std::string upgrade =
        "GET / HTTP/1.1\r\nSec-WebSocket-Key: AAAAAAAAAAAAAAAAAAAAAA==\r\n\r\n\x82\xFF";
    Shout(server.Port(), Speaks::WebSocket, upgrade + std::string(1000, '\xFF'));
    EXPECT_EQ(server.Connections(), 1);
    EXPECT_TRUE(server.Messages().empty());
}

// Neither who says nothing, nor who never comes to an end.
TEST(StrangersUntrusted, AreLetGoWhenTheySayNothing) {
    constexpr std::chrono::milliseconds patience(50);
    far_end::GameServer game(Speaks::Tcp, {.patience = patience});
    far_end::GameServer web(Speaks::WebSocket, {.patience = patience});
    far_end::HttpServer http(0, {.patience = patience});
    const std::string half_a_message("\0\0\0\x09half", 8), half_a_request = "GET / HTTP/1.1\r\nHost: ";
    for (const std::string& bytes : {std::string(), half_a_message, half_a_request}) {
        WaitForEnd(game.Port(), bytes);
        WaitForEnd(web.Port(), bytes);
        WaitForEnd(http.Port(), bytes);
    }
    // Who waits for the server isn't to blame. On a busy machine he himself may be too late, but not always.
    http.Serve("/slow", {.body = "here", .delay = 3 * patience});
    std::string answer;
    for (int tries = 0; tries < 100 && answer.empty(); ++tries)
        answer = WaitForEnd(http.Port(), "GET /slow HTTP/1.1\r\n\r\n");
    EXPECT_TRUE(answer.ends_with("here"));
}

// He has asked for so much that it takes the server long, and others are answered in between: also who comes
// as one of the same, such as those who haven't signed in yet.
struct GreedyUntrusted : testing::TestWithParam<std::tuple<int, bool>> {};
TEST_P(GreedyUntrusted, HoldUpNobodyByAskingMuch) {
    constexpr size_t many = 1000;
    const auto [connections, is_one_of_them] = GetParam();
    const size_t most = is_one_of_them ? 10 + static_cast<size_t>(connections) : 10;
    far_end::GameServer server(Speaks::Tcp);
    server.ShareTurns([last = is_one_of_them ? connections + 1 : connections](int number, const auto&) {
        return number <= last ? 0 : number;
    });
    asio::io_context context;
    std::vector<asio::ip::tcp::socket> greedy;
    asio::ip::tcp::socket other(context);
    const asio::ip::tcp::endpoint there(asio::ip::address_v4::loopback(),
                                        static_cast<uint16_t>(server.Port()));
    for (int i = 0; i < connections; ++i) greedy.emplace_back(context).connect(there);
    while (server.Connections() < connections) std::this_thread::yield();
    other.connect(there);
    std::atomic<bool> has_other_asked = false;
    std::atomic<size_t> answered = 0, before_other = many;
    server.AnswerWith([&](const far_end::GameServer::Message& message) -> std::vector<Said> {
        using Clock = std::chrono::steady_clock;
        if (message.content.front() == 'o') {
            before_other = answered.load();
            return {};
        }
        while (!has_other_asked) std::this_thread::yield();
        for (const auto end = Clock::now() + std::chrono::milliseconds(3); Clock::now() < end;) {
        }
        ++answered;
        return {};
    });
    std::string all;
    for (size_t i = 0; i < many / greedy.size(); ++i) all += std::string("\0\0\0\1g", 5);
    for (asio::ip::tcp::socket& socket : greedy) asio::write(socket, asio::buffer(all));
    asio::write(other, asio::buffer("\0\0\0\1o", 5));
    has_other_asked = true;
    while (before_other == many && answered < many) std::this_thread::yield();
    EXPECT_LT(before_other, most);
    server.AnswerWith({});
}
INSTANTIATE_TEST_SUITE_P(Connections, GreedyUntrusted,
                         testing::Combine(testing::Values(1, 100), testing::Bool()));

// Each answer takes long. What the server does by itself, such as sending the frames of battles, comes
// between any two of them.
TEST(StrangersUntrusted, LeaveTimeForBattles) {
    constexpr int many = 20;
    far_end::GameServer server(Speaks::Tcp);
    std::atomic<bool> have_all_asked = false;
    std::atomic<int> answered = 0, in_a_row = 0, longest_row = 0;
    server.WorkWith([&] {
        in_a_row = 0;
        return std::chrono::milliseconds(50);
    });
    server.AnswerWith([&](const auto&) {
        using Clock = std::chrono::steady_clock;
        while (!have_all_asked) std::this_thread::yield();
        for (const auto end = Clock::now() + std::chrono::milliseconds(3); Clock::now() < end;) {
        }
        longest_row = std::max<int>(longest_row, ++in_a_row);
        ++answered;
        return std::vector<Said>();
    });
    asio::io_context context;
    std::vector<asio::ip::tcp::socket> all;
    for (int i = 0; i < many; ++i) {
        all.emplace_back(context).connect(
            {asio::ip::address_v4::loopback(), static_cast<uint16_t>(server.Port())});
        asio::write(all.back(), asio::buffer("\0\0\0\1g", 5));
    }
    have_all_asked = true;
    while (answered < many) std::this_thread::yield();
    EXPECT_EQ(longest_row, 1);
    server.AnswerWith({});
    server.WorkWith({});
}

// The chat is told from the game's thread whom it shall tell what.
TEST(GameServerThreads, SleepsOverNothingThatOthersDo) {
    constexpr int times = 5000;
    std::atomic<int> done = 0, seen = 0;
    far_end::GameServer server(Speaks::Tcp);
    server.WorkWith([&] {
        seen = done.load();
        return std::chrono::hours(1);
    });
    for (int i = 1; i <= times; ++i) {
        server.Do([&] { done = i; });
        while (seen != i) std::this_thread::yield();
    }
}

// What ten clients may hold at once, with buffers that grow by doubling. Without a limit it would be 600 MB.
constexpr size_t most_held = 100'000'000;

// Each asks for little that is much, and never reads it.
TEST(StrangersUntrusted, FillNoMemoryWithWhatTheyDoNotRead) {
    far_end::GameServer server(Speaks::Tcp);
    server.AnswerWith([](const auto&) { return std::vector<Said>{Said(100'000)}; });
    const size_t before = test::HeldMemory();
    asio::io_context context;
    std::string all;
    for (int i = 0; i < 600; ++i) all += std::string("\0\0\0\1g", 5);
    std::vector<asio::ip::tcp::socket> greedy;
    for (int i = 0; i < 10; ++i) {
        greedy.emplace_back(context).connect(
            {asio::ip::address_v4::loopback(), static_cast<uint16_t>(server.Port())});
        asio::write(greedy.back(), asio::buffer(all));
    }
    // One who reads gets all of it.
    std::vector<char> answers(600 * 100'004);
    asio::read(greedy.front(), asio::buffer(answers));
    EXPECT_LT(test::HeldMemory(), before + answers.size() + most_held);
}

// What they have asked still counts, but there is nobody to whom the answers could go.
TEST(StrangersUntrusted, FillNoMemoryOnceTheyHaveGone) {
    constexpr int clients = 10;
    far_end::GameServer server(Speaks::Tcp);
    const size_t before = test::HeldMemory();
    std::atomic<size_t> held = 0;
    std::atomic<int> gone = 0;
    server.AnswerWith([&](const auto&) {
        held = std::max(held.load(), test::HeldMemory());
        return std::vector<Said>{Said(100'000)};
    });
    server.PartWith([&](int) { ++gone; });
    std::string all;
    for (int i = 0; i < 600; ++i) all += std::string("\0\0\0\1g", 5);
    for (int i = 0; i < clients; ++i) {
        asio::io_context context;
        asio::ip::tcp::socket greedy(context);
        greedy.connect({asio::ip::address_v4::loopback(), static_cast<uint16_t>(server.Port())});
        asio::write(greedy, asio::buffer(all));
    }
    while (gone < clients) std::this_thread::yield();
    EXPECT_LT(held, before + most_held);
    server.AnswerWith({});
    server.PartWith({});
}

// Of the same port, but from elsewhere.
TEST(StrangersUntrusted, SpeakForNobodyElse) {
    using asio::ip::udp;
    far_end::GameServer server(Speaks::Kcp);
    const udp::endpoint there(asio::ip::address_v4::loopback(), static_cast<uint16_t>(server.Port()));
    asio::io_context context;
    udp::socket anna(context, {asio::ip::make_address("127.0.0.1"), 0});
    udp::socket stranger(context, {asio::ip::make_address("127.0.0.2"), anna.local_endpoint().port()});
    const auto say = [&](udp::socket& socket, std::initializer_list<char> messages) {
        far_end::PeerKcp kcp([&](const auto& datagram) { socket.send_to(asio::buffer(datagram), there); });
        for (const char message : messages) kcp.Send(std::vector{static_cast<uint8_t>(message)}, 0);
        const auto has_come = [&] {
            const auto all = server.Messages();
            return !all.empty() && all.back().content.front() == static_cast<uint8_t>(messages.end()[-1]);
        };
        while (!has_come()) std::this_thread::yield();
    };
    say(anna, {'a'});
    say(stranger, {'b', 'c'});
    EXPECT_NE(server.Messages().back().connection, server.Messages().front().connection);
}

}  // namespace
}  // namespace game
