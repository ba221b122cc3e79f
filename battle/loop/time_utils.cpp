/*
 * Keeps the frame number in an atomic that the engine's World owns, so a reader on another thread
 * gets a whole value.
 */
#include "battle/loop/time_utils.h"

#include <atomic>

#include "engine/core/world.h"

namespace game {

namespace {

struct FrameClock {
    std::atomic<int32_t> time_index{0};
};

}  // namespace

int32_t TimeUtils::GetCurrentTimeIndex() {
    return engine::World::Own<FrameClock>().time_index;
}

void TimeUtils::SetCurrentTimeIndex(int32_t value) {
    engine::World::Own<FrameClock>().time_index = value;
}

}  // namespace game
