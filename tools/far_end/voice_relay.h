#pragma once

#include <cstdint>
#include <memory>
#include <optional>

#include "tools/far_end/voice_switch.h"

namespace far_end {

// A VoiceSwitch on a UDP port of this machine, with a thread of its own. All calls from any thread.
class VoiceRelay {
  public:
    explicit VoiceRelay(int port = 0);  // 0: the system chooses
    ~VoiceRelay();

    int Port() const;
    void Allow(int32_t player, int32_t room);
    std::optional<VoiceSwitch::Pass> Admit(int32_t player, int32_t room);

  private:
    struct State;
    std::unique_ptr<State> state_;
};

}  // namespace far_end
