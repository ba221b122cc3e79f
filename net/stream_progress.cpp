/*
 * Compares the kernel's byte counters for a TCP socket with those of the previous call; without a
 * readable socket it reports no movement and keeps the old counters.
 */
#include "net/stream_progress.h"

#include <linux/sockios.h>
#include <linux/tcp.h>
#include <netinet/in.h>
#include <sys/ioctl.h>
#include <sys/socket.h>
#include <utility>

namespace tolvi {

bool StreamProgress::HasMoved() {
    constexpr int much = 4096;  // bytes
    const int socket = socket_;
    tcp_info line{};
    socklen_t size = sizeof line;
    int waiting = 0;
    if (getsockopt(socket, IPPROTO_TCP, TCP_INFO, &line, &size) != 0) return false;
    if (ioctl(socket, SIOCOUTQ, &waiting) != 0) return false;
    const uint64_t received = line.tcpi_bytes_received, taken = line.tcpi_bytes_acked;
    const bool speaks = std::exchange(received_, received) != received;
    // The exchange stands first, so taken_ is updated even when little waits. Newly acknowledged
    // bytes count with 5000 still waiting, but not with 3000.
    const bool listens = std::exchange(taken_, taken) != taken && waiting > much;
    return speaks || listens;
}

}  // namespace tolvi
