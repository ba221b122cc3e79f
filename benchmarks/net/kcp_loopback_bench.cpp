// How much the client's KCP connection moves through this machine's own network. The other end is the same
// protocol code over a plain socket.
#include <arpa/inet.h>
#include <condition_variable>
#include <poll.h>
#include <sys/socket.h>
#include <unistd.h>

#include "base/serialization/byte_buf.h"
#include "benchmarks/pairs.h"
#include "net/kcp.h"
#include "net/message_trailer.h"
#include "net/net_work_instance.h"

namespace {

constexpr int32_t message_size = 64 << 10;
constexpr int messages = 128;

int64_t Now() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

// Answers the last message of a batch, which is empty but for its trailer, with as many messages as it got.
class Server {
  public:
    Server() {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        socklen_t size = sizeof address;
        const int buffer = 4 << 20;
        setsockopt(socket_, SOL_SOCKET, SO_RCVBUF, &buffer, sizeof buffer);
        if (bind(socket_, reinterpret_cast<sockaddr*>(&address), size) != 0) std::abort();
        getsockname(socket_, reinterpret_cast<sockaddr*>(&address), &size);
        port = ntohs(address.sin_port);
        thread_ = std::thread([this] { Run(); });
    }
    ~Server() {
        ending_ = true;
        thread_.join();
        close(socket_);
    }

    int port = 0;
    std::atomic<bool> echo = false;

  private:
    void Run() {
        int wait = 0;
        while (!ending_) {
            pollfd ready = {socket_, POLLIN, 0};
            poll(&ready, 1, std::min(wait, 10));
            uint8_t datagram[2000];
            socklen_t size = sizeof client_;
            ssize_t count;
            while ((count = recvfrom(socket_, datagram, sizeof datagram, MSG_DONTWAIT,
                                     reinterpret_cast<sockaddr*>(&client_), &size)) > 0) {
                kcp_.input({datagram, static_cast<size_t>(count)}, Now());
            }
            while (const auto message = kcp_.mergeRecv()) {
                if (message->size() > tolvi::MessageTrailer::size) continue;
                for (int i = 0; echo && i < messages; ++i) kcp_.send(engine::Bytes(message_size));
                kcp_.send(engine::Bytes(1));
            }
            wait = kcp_.update(Now());
        }
    }

    int socket_ = socket(AF_INET, SOCK_DGRAM, 0);
    sockaddr_in client_{};
    std::atomic<bool> ending_ = false;
    tolvi::Kcp kcp_{{.conv = 915854,
                     .interval = 10,
                     .nodelay = true,
                     .fastresend = 2,
                     .nocwnd = true,
                     .sndWnd = 300,
                     .rcvWnd = 300},
                    [this](engine::ByteView datagram) {
                        sendto(socket_, datagram.data(), datagram.size(), 0,
                               reinterpret_cast<sockaddr*>(&client_), sizeof client_);
                    }};
    std::thread thread_;
};

void Move(benchmark::State& state, bool up) {
    std::mutex mutex;
    std::condition_variable changed;
    int answers = 0;
    Server server;
    server.echo = !up;
    const auto received = [&](tolvi::ByteBuf message) {
        if (message.ReadableBytes() != 1) return;
        const std::lock_guard lock(mutex);
        ++answers;
        changed.notify_all();
    };
    const auto failed = [](const std::string&) { std::abort(); };
    const auto now = [] { return int64_t{0}; };
    const auto network = tolvi::MakeNetWork(tolvi::NetWorkType::Kcp, {received, failed, now, "benchmark"});
    network->Connect("127.0.0.1", server.port, [](bool) {});
    while (!network->IsRunning()) std::this_thread::yield();

    std::unique_lock lock(mutex);
    for (auto _ : state) {
        lock.unlock();
        for (int i = 0; up && i < messages; ++i) {
            tolvi::ByteBuf message(message_size + tolvi::MessageTrailer::size);
            message.WriterIndex(message_size);
            network->Send(std::move(message));
        }
        network->Send(tolvi::ByteBuf(tolvi::MessageTrailer::size));
        lock.lock();
        changed.wait(lock, [&] { return answers > 0; });
        answers = 0;
    }
    lock.unlock();
    network->Stop();
    state.SetBytesProcessed(state.iterations() * messages * message_size);
}

BENCHMARK_CAPTURE(Move, up, true)->Name("kcp_loopback_up")->UseRealTime()->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Move, down, false)->Name("kcp_loopback_down")->UseRealTime()->Unit(benchmark::kMillisecond);

}  // namespace
