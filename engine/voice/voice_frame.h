#pragma once

#include <cstdint>
#include <optional>

#include "engine/core/bytes.h"

namespace engine {

// 20 ms of what somebody says.
struct VoiceFrame {
    uint32_t number = 0;  // goes on while he is silent
    bool begins = false;  // the one before was silent, and not sent
    uint8_t level = 0;    // how loud, 0 to 200
    Bytes opus;

    Bytes Pack() const;
    // None: broken. Others may send anything.
    static std::optional<VoiceFrame> Unpack(ByteView bytes);
};

}  // namespace engine
