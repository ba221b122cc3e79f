#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <span>
#include <vector>

namespace far_end {

// The server's side of KCP, as simple as can be: acknowledges at once, delivers in order, and sends whatever
// is not acknowledged again every 50 ms. It shares no code with the client's, so that no mistake hides.
class PeerKcp {
  public:
    using Bytes = std::vector<uint8_t>;

    explicit PeerKcp(std::function<void(const Bytes& datagram)> transmit) : transmit_(std::move(transmit)) {}

    void Send(std::span<const uint8_t> message, int64_t now);
    // Answers the messages that this datagram completes.
    std::vector<Bytes> Take(std::span<const uint8_t> datagram);
    void Tick(int64_t now);
    // Bytes of a message whose end is still to come, and of what the client hasn't acknowledged yet.
    size_t Unfinished() const { return message_.size(); }
    size_t Unread() const { return unacknowledged_.size() * most_payload; }

    // The client names it in its first segment.
    void SetConversation(uint32_t conversation) { conversation_ = conversation; }

  private:
    static constexpr size_t most_payload = 1176;

    struct Part {
        uint8_t following;
        Bytes bytes;
    };

    void Transmit(uint8_t command, uint8_t following, uint32_t time, uint32_t number, const Bytes& bytes);

    std::function<void(const Bytes&)> transmit_;
    uint32_t conversation_ = 0;
    uint32_t next_out_ = 0;
    uint32_t next_in_ = 0;
    std::map<uint32_t, Part> unacknowledged_;
    std::map<uint32_t, Part> arrived_;
    Bytes message_;
    int64_t sent_again_ = 0;
};

}  // namespace far_end
