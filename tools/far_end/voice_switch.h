#pragma once

#include <array>
#include <cstdint>
#include <functional>
#include <memory>
#include <optional>
#include <span>
#include <string>

namespace far_end {

// Hands what somebody says in a room to all others there, and only to them. Knows no sockets: tests pass
// datagrams and the time, in ms. It shares no code with the client's end, so that no mistake of both hides.
class VoiceSwitch {
  public:
    using Address = std::string;  // whatever tells one sender from another
    using Send = std::function<void(const Address& to, std::span<const uint8_t> datagram)>;
    struct Pass {
        uint32_t ticket = 0;
        std::array<uint8_t, 16> key{};
    };

    explicit VoiceSwitch(Send send);
    ~VoiceSwitch();

    // The room in which a player may talk from now on; 0: none. He leaves any other one at once.
    void Allow(int32_t player, int32_t room);
    // A way into it; his earlier one ends. None: he may not.
    std::optional<Pass> Admit(int32_t player, int32_t room);
    void Take(const Address& from, std::span<const uint8_t> datagram, int64_t now);
    void Tick(int64_t now);  // each second, at least

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace far_end
