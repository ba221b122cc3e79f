/*
 * Drives the connection against a real listener on the loopback address, with the test playing the
 * remote side through a plain socket. Each message travels as one byte for its kind, four for the
 * length with the low byte first, and then the body. The tests wait by pumping, so that work
 * handed to the main thread can run meanwhile.
 */
#include "base/socket_connection.h"

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/write.hpp>
#include <gmock/gmock.h>

#include "base/utils.h"
#include "tests/base/storage/storage_fixture.h"

namespace tolvi {
namespace {

using boost::asio::ip::tcp;
using SocketDataType = SocketConnection::SocketDataType;

struct SocketConnectionThreads : StorageFixture {
    template <class Condition>
    bool Wait(Condition condition) {
        return PumpUntil([&] {
            engine::MainThread::Pump();
            return condition();
        });
    }

    boost::asio::io_context context;
    // Port 0 lets the system choose a free port, which the next member reads back. The order of
    // these members matters: each one needs the one before.
    tcp::acceptor listener{context, {boost::asio::ip::address_v4::loopback(), 0}};
    const int port = listener.local_endpoint().port();
    SocketConnection& connection = SocketConnection::Instance();
    std::vector<std::string> story;
};

TEST_F(SocketConnectionThreads, CarriesMessagesBothWays) {
    const std::string id = connection.StartConnect("127.0.0.1", port, [&](const engine::Bytes& message) {
        story.emplace_back(engine::AsText(message));
    });
    EXPECT_EQ(id, "127.0.0.1:" + std::to_string(port));
    tcp::socket peer = listener.accept();
    ASSERT_TRUE(Wait([&] { return connection.IsSocketConnect(id); }));
    // A second request for a connected address gives the same id, and the single accept above is
    // enough.
    EXPECT_EQ(connection.StartConnect("127.0.0.1", port, nullptr), id);

    connection.Send(id, engine::AsBytes("plain"), SocketDataType::NORMAL);
    connection.Send(id, engine::AsBytes("packed"), SocketDataType::GZIP);
    // Ten bytes are one for the kind, four for the length 5 and five for "plain". The expected
    // text needs its explicit length, as it contains zeros.
    std::string received(10, ' ');
    boost::asio::read(peer, boost::asio::buffer(received));
    EXPECT_EQ(received, std::string("\0\5\0\0\0plain", 10));
    const engine::Bytes packed = Utils::ByteArrayToGZip(engine::AsBytes("packed"));
    received.resize(5 + packed.size());
    boost::asio::read(peer, boost::asio::buffer(received));
    EXPECT_EQ(received[0], 1);
    EXPECT_EQ(received.substr(5), engine::AsText(packed));

    // An empty message, one of an unknown kind, a packed one, and one that claims two gigabytes.
    const std::string messages = std::string("\0\0\0\0\0\2\1\0\0\0x", 11) + received;
    // The first five zeros are a whole message with no body. Then come kind 2, length 1 and "x".
    // The packed message, still in received with its header, is sent back unchanged.
    boost::asio::write(peer, boost::asio::buffer(messages));
    // FF FF FF 7F reads as 2147483647. No body follows, and the connection has to end instead of
    // waiting for one.
    boost::asio::write(peer, boost::asio::buffer(std::string("\0\xFF\xFF\xFF\x7F", 5)));
    EXPECT_TRUE(Wait([&] { return !connection.IsSocketConnect(id) && story.size() == 3; }));
    EXPECT_THAT(story, testing::ElementsAre("", "x", "packed"));
    connection.CloseAll();
}

TEST_F(SocketConnectionThreads, EndsWhateverItWaitsFor) {
    const std::string id = connection.StartConnect("127.0.0.1", port, nullptr);
    tcp::socket peer = listener.accept();
    ASSERT_TRUE(Wait([&] { return connection.IsSocketConnect(id); }));
    connection.CloseConnect(id);
    EXPECT_FALSE(connection.IsSocketConnect(id));
    boost::system::error_code ended;
    char byte;
    boost::asio::read(peer, boost::asio::buffer(&byte, 1), ended);
    EXPECT_EQ(ended, boost::asio::error::eof);
    // Sending to an id that is already closed must do no harm.
    connection.Send(id, engine::AsBytes("nobody"), SocketDataType::NORMAL);
    // Nothing waits for this connection, so CloseAll may meet it while it is still being made.
    connection.StartConnect("127.0.0.1", port, nullptr);
    connection.CloseAll();
}

}  // namespace
}  // namespace tolvi
