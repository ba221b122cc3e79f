#include "net/voice_line.h"

#include <array>
#include <atomic>
#include <chrono>
#include <netdb.h>
#include <poll.h>
#include <sys/socket.h>
#include <thread>
#include <unistd.h>
#include <utility>

#include "engine/core/crash.h"
#include "engine/core/guard.h"
#include "engine/core/log.h"

namespace tolvi {

namespace {

// A socket that only hears this address, and never waits; -1: there is none.
int SocketTo(const std::string& address) {
    const size_t colon = address.rfind(':');
    if (colon == std::string::npos) return -1;
    const addrinfo numbers{.ai_flags = AI_NUMERICHOST | AI_NUMERICSERV, .ai_socktype = SOCK_DGRAM};
    addrinfo* found = nullptr;
    if (getaddrinfo(address.substr(0, colon).c_str(), address.substr(colon + 1).c_str(), &numbers, &found))
        return -1;
    int socket = ::socket(found->ai_family, SOCK_DGRAM | SOCK_NONBLOCK | SOCK_CLOEXEC, 0);
    if (socket >= 0 && connect(socket, found->ai_addr, found->ai_addrlen) != 0) {
        close(socket);
        socket = -1;
    }
    freeaddrinfo(found);
    return socket;
}

int64_t SteadyTime() {
    using namespace std::chrono;
    return duration_cast<milliseconds>(steady_clock::now().time_since_epoch()).count();
}

}  // namespace

struct VoiceLine::State {
    State(const std::string& address, uint32_t ticket, engine::ByteView key, VoiceLink::Events events)
        : link(ticket, key, std::move(events)), socket(SocketTo(address)), is_lost(socket < 0) {
        if (socket >= 0) thread = std::jthread([this](const std::stop_token& stop) { Run(stop); });
        if (socket < 0) engine::LogWarning("no voices can come from ", address);
    }
    ~State() {
        if (socket < 0) return;
        thread.request_stop();
        Send(link.SayGoodbye());
        shutdown(socket, SHUT_RDWR);  // wakes the thread
        thread.join();
        close(socket);
    }

    // What the network doesn't take at once is lost, as it may be on the way.
    void Send(const engine::Bytes& datagram) const {
        if (!datagram.empty()) send(socket, datagram.data(), datagram.size(), MSG_NOSIGNAL);
    }

    void Run(const std::stop_token& stop) {
        constexpr int longest_pause = 50;  // ms
        engine::BeginThread("voices");
        while (!stop.stop_requested()) {
            engine::Guard("the voices of others", [&] {
                std::array<uint8_t, 1500> datagram;
                const ssize_t size = recv(socket, datagram.data(), datagram.size(), 0);
                if (size > 0) link.Take({datagram.data(), static_cast<size_t>(size)}, SteadyTime());
            });
            Send(link.Tick(SteadyTime()));
            is_lost = link.IsLost(SteadyTime());
            pollfd next{socket, POLLIN, 0};
            poll(&next, 1, longest_pause);
        }
    }

    VoiceLink link;
    const int socket;
    std::atomic<bool> is_lost;
    std::jthread thread;
};

VoiceLine::VoiceLine(const std::string& address, uint32_t ticket, engine::ByteView key,
                     VoiceLink::Events events)
    : state_(std::make_unique<State>(address, ticket, key, std::move(events))) {}
VoiceLine::~VoiceLine() = default;

void VoiceLine::Say(engine::ByteView said) {
    state_->Send(state_->link.Say(said));
}
bool VoiceLine::IsLost() const {
    return state_->is_lost;
}

}  // namespace tolvi
