#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ip/udp.hpp>
#include <boost/asio/ssl.hpp>
#include <boost/asio/write.hpp>
#include <gtest/gtest.h>
#include <string>
#include <thread>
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
