#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/bytes.h"

namespace tolvi {

// A member's end of a room's voices. Knows no sockets: others pass datagrams and the time, in ms. Any thread
// may say something; all else belongs to one.
class VoiceLink {
  public:
    struct Events {
        std::function<void(const std::vector<int32_t>& players)>
            members;  // all who are there, after each change
        std::function<void(int32_t player, engine::ByteView said)> heard;
    };

    // Throws if the key hasn't 16 bytes.
    VoiceLink(uint32_t ticket, engine::ByteView key, Events events);
    ~VoiceLink();

    engine::Bytes Say(engine::ByteView said);  // the datagram for it
    void Take(engine::ByteView datagram, int64_t now);
    engine::Bytes Tick(int64_t now);  // a datagram that is due; empty: none
    engine::Bytes SayGoodbye();
    bool IsLost(int64_t now) const;  // nothing has come for three seconds, or he has been put out

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace tolvi
