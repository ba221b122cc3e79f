#include "engine/audio/echo_tap.h"

#include <algorithm>

namespace engine {

void EchoTap::Write(std::span<const float> both_sides) {
    uint64_t place = written_.load(std::memory_order_relaxed);
    for (size_t i = 0; i + 1 < both_sides.size(); i += 2)
        samples_[place++ % room].store((both_sides[i] + both_sides[i + 1]) / 2, std::memory_order_relaxed);
    written_.store(place, std::memory_order_release);
}

bool EchoTap::Read(std::span<float> piece) {
    const uint64_t written = written_.load(std::memory_order_acquire);
    read_ = std::max(read_, written - std::min<uint64_t>(written, room));
    if (written - read_ < piece.size()) return false;
    for (float& sample : piece) sample = samples_[read_++ % room].load(std::memory_order_relaxed);
    return true;
}

}  // namespace engine
