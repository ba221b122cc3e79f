#pragma once

#include <cstdint>
#include <memory>
#include <string>

#include "net/voice_link.h"

namespace tolvi {

// A VoiceLink over UDP. Events come on its own thread. Its end says goodbye.
class VoiceLine {
  public:
    // The address is "host:port".
    VoiceLine(const std::string& address, uint32_t ticket, engine::ByteView key, VoiceLink::Events events);
    ~VoiceLine();

    void Say(engine::ByteView said);  // any thread
    bool IsLost() const;

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace tolvi
