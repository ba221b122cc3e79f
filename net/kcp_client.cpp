#include <array>
#include <boost/asio/ip/udp.hpp>
#include <boost/asio/redirect_error.hpp>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "net/connection.h"
#include "net/kcp.h"

namespace tolvi {

namespace asio = boost::asio;
using asio::ip::udp;

namespace {

// The game server and the battle server run their ends like this.
constexpr KcpSettings settings = {.conv = 915854,
                                  .mtu = 1200,
                                  .interval = 10,
                                  .rxMinrto = 100,
                                  .nodelay = true,
                                  .fastresend = 2,
                                  .nocwnd = true,
                                  .sndWnd = 300,
                                  .rcvWnd = 300};

// KCP over UDP. There is no handshake: the server hears of the connection with its first message.
class KcpClient : public Connection {
  public:
    explicit KcpClient(NetWorkHooks hooks)
        : Connection(std::move(hooks)),
          kcp_(settings, [this](engine::ByteView datagram) { Transmit(datagram); }) {}

  private:
    Awaitable<> Open(const Addresses& server) override {
        const asio::ip::tcp::endpoint first = *server.begin();
        const udp::endpoint address(first.address(), first.port());
        socket_.open(address.protocol());
        socket_.set_option(udp::socket::receive_buffer_size(1 << 20));
        socket_.non_blocking(true);
        socket_.connect(address);
        co_return;
    }

    Awaitable<> Receive() override {
        boost::system::error_code ignored;
        for (;;) {
            timer_.expires_after(std::chrono::milliseconds(Pass()));
            WakeForDatagram();
            co_await timer_.async_wait(asio::redirect_error(asio::use_awaitable, ignored));
        }
    }

    // Answers after how many ms the next pass is due, whatever else happens: losses show without any traffic.
    int32_t Pass() {
        std::array<uint8_t, 1500> datagram;
        boost::system::error_code error;
        for (;;) {
            const size_t size = socket_.receive(asio::buffer(datagram), 0, error);
            if (error) break;
            kcp_.input({datagram.data(), size}, Now());
        }
        if (error != asio::error::would_block) throw boost::system::system_error(error);
        while (const auto message = kcp_.mergeRecv())
            HandleReceive(ByteBuf(*message, ByteBuf::Content::Copied));
        return kcp_.update(Now());
    }

    void WakeForDatagram() {
        if (std::exchange(listening_, true)) return;
        socket_.async_wait(udp::socket::wait_read, [this, self = shared_from_this()](const auto&) {
            listening_ = false;
            Wake();
        });
    }
    void Wake() { timer_.cancel(); }

    Awaitable<> Write(const ByteBuf& message) override {
        if (kcp_.send(message.GetRaw()) == Kcp::Sending::TooLong) {
            engine::LogError("KCP cannot carry a message of ", message.ReadableBytes(), " bytes");
        }
        Wake();
        co_return;
    }

    Awaitable<> SayGoodbye() override {
        kcp_.update(Now());
        co_return;
    }

    void Close() override {
        boost::system::error_code ignored;
        socket_.close(ignored);
        Wake();
    }

    void Transmit(engine::ByteView datagram) {
        boost::system::error_code error;
        socket_.send(asio::buffer(datagram.data(), datagram.size()), 0, error);
        // A full buffer loses the datagram, as any part of the way may.
        if (error && error != asio::error::would_block && error != asio::error::no_buffer_space) {
            throw boost::system::system_error(error);
        }
    }

    int64_t Now() const {
        using std::chrono::steady_clock;
        return std::chrono::duration_cast<std::chrono::milliseconds>(steady_clock::now() - created_).count();
    }

    udp::socket socket_{NetworkThread()};
    asio::steady_timer timer_{NetworkThread()};
    const std::chrono::steady_clock::time_point created_ = std::chrono::steady_clock::now();
    bool listening_ = false;
    Kcp kcp_;
};

}  // namespace

std::shared_ptr<Connection> MakeKcpClient(NetWorkHooks hooks) {
    return std::make_shared<KcpClient>(std::move(hooks));
}

}  // namespace tolvi
