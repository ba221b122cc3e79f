#include "net/stream_progress.h"

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/read.hpp>
#include <boost/asio/write.hpp>
#include <gtest/gtest.h>
#include <thread>
#include <vector>

namespace tolvi {
namespace {

using boost::asio::ip::tcp;

// A picture goes to a server that reads it slowly, as over a slow line.
TEST(StreamProgress, SeesWhatTheOtherEndTakes) {
    boost::asio::io_context context;
    tcp::acceptor door(context, tcp::endpoint(boost::asio::ip::address_v4::loopback(), 0));
    door.set_option(tcp::socket::receive_buffer_size(8192));
    tcp::socket client(context), server(context);
    client.connect(door.local_endpoint());
    door.accept(server);
    client.set_option(tcp::socket::send_buffer_size(200'000));
    client.non_blocking(true);

    StreamProgress progress;
    EXPECT_FALSE(progress.HasMoved()) << "there's no connection";
    progress.Follow(client.native_handle());
    const auto moves = [&] {
        for (int wait = 0; wait < 5000; ++wait) {
            if (progress.HasMoved()) return true;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return false;
    };
    const auto rests = [&] {
        for (int still = 0; still < 20; ++still) {
            if (progress.HasMoved()) still = 0;
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    };
    // As much as both ends have room for.
    const std::vector<char> piece(64 << 10);
    boost::system::error_code full;
    while (!full) client.write_some(boost::asio::buffer(piece), full);
    rests();
    std::vector<char> taken(32 << 10);
    for (int time = 0; time < 3; ++time) {
        boost::asio::read(server, boost::asio::buffer(taken));
        EXPECT_TRUE(moves());
        rests();
    }
    boost::asio::write(server, boost::asio::buffer("thanks", 6));
    EXPECT_TRUE(moves());
}

}  // namespace
}  // namespace tolvi
