#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>

#include "engine/core/bytes.h"

namespace engine {

// 20 ms of what somebody says.
struct VoiceFrame {
    static constexpr size_t samples = 960;  // at Mixer::rate
    static constexpr double milliseconds = 20;
    static constexpr uint8_t loudest = 200;
    // Of the coder. What is silent takes no more than the first, and isn't sent.
    static constexpr size_t silent_bytes = 2, most_bytes = 400;

    uint32_t number = 0;  // goes on while he is silent
    bool begins = false;  // the one before was silent, and not sent
    uint8_t level = 0;    // how loud, up to the loudest
    Bytes opus;

    Bytes Pack() const;
    // None: broken. Others may send anything.
    static std::optional<VoiceFrame> Unpack(ByteView bytes);
};

}  // namespace engine
