#include "tools/far_end/voice_relay.h"

#include <array>
#include <chrono>
#include <cstring>
#include <mutex>
#include <netinet/in.h>
#include <poll.h>
#include <stdexcept>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>

namespace far_end {

struct VoiceRelay::State {
    explicit State(int port) {
        sockaddr_in address{};
        address.sin_family = AF_INET;
        address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
        address.sin_port = htons(static_cast<uint16_t>(port));
        if (bind(socket, reinterpret_cast<const sockaddr*>(&address), sizeof address) != 0) {
            close(socket);
            throw std::runtime_error("no port for voices");
        }
        thread = std::jthread([this](const std::stop_token& stop) { Run(stop); });
    }
    ~State() {
        thread.request_stop();
        shutdown(socket, SHUT_RDWR);  // wakes the thread
        thread.join();
        close(socket);
    }

    // An address is kept as its bytes. What the network doesn't take at once is lost.
    void Send(const VoiceSwitch::Address& to, std::span<const uint8_t> datagram) const {
        sockaddr_in address;
        std::memcpy(&address, to.data(), sizeof address);
        sendto(socket, datagram.data(), datagram.size(), MSG_NOSIGNAL,
               reinterpret_cast<const sockaddr*>(&address), sizeof address);
    }

    void Run(const std::stop_token& stop) {
        using namespace std::chrono;
        constexpr int64_t pause = 1000;  // ms
        for (int64_t next_tick = 0; !stop.stop_requested();) {
            pollfd next{socket, POLLIN, 0};
            poll(&next, 1, static_cast<int>(pause));
            std::array<uint8_t, 1500> datagram;
            sockaddr_in from{};
            socklen_t size_of_from = sizeof from;
            const ssize_t size = recvfrom(socket, datagram.data(), datagram.size(), 0,
                                          reinterpret_cast<sockaddr*>(&from), &size_of_from);
            const int64_t now = duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
            const std::lock_guard lock(mutex);
            if (size > 0) {
                const std::string address(reinterpret_cast<const char*>(&from), sizeof from);
                voices.Take(address, {datagram.data(), static_cast<size_t>(size)}, now);
            }
            if (now < next_tick) continue;
            next_tick = now + pause;
            voices.Tick(now);
        }
    }

    const int socket = ::socket(AF_INET, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    std::mutex mutex;
    VoiceSwitch voices{[this](const auto& to, std::span<const uint8_t> datagram) { Send(to, datagram); }};
    std::jthread thread;
};

VoiceRelay::VoiceRelay(int port) : state_(std::make_unique<State>(port)) {}
VoiceRelay::~VoiceRelay() = default;

int VoiceRelay::Port() const {
    sockaddr_in address{};
    socklen_t size = sizeof address;
    getsockname(state_->socket, reinterpret_cast<sockaddr*>(&address), &size);
    return ntohs(address.sin_port);
}

void VoiceRelay::Allow(int32_t player, int32_t room) {
    const std::lock_guard lock(state_->mutex);
    state_->voices.Allow(player, room);
}
std::optional<VoiceSwitch::Pass> VoiceRelay::Admit(int32_t player, int32_t room) {
    const std::lock_guard lock(state_->mutex);
    return state_->voices.Admit(player, room);
}

}  // namespace far_end
