#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "net/voice_link.h"

namespace tolvi {

// A VoiceLink over UDP. Nothing here waits for the network. Events come on a thread of its own, until the end
// of this, which says goodbye; an event must not be what ends it.
class VoiceLine {
  public:
    // The address is "host:port", with the number of the host, as names would have to be looked up. With one
    // that can't be reached the line is lost. Throws if the key hasn't 16 bytes.
    VoiceLine(const std::string& address, uint32_t ticket, engine::ByteView key, VoiceLink::Events events);
    ~VoiceLine();

    void Say(engine::ByteView said);  // any thread
    bool IsLost() const;              // any thread; it may be found again

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace tolvi
