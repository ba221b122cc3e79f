#include "battle/raid/level_3/compass.h"

#include <algorithm>

namespace game {

namespace {

// From 0 on, also for what lies before it.
int32_t Wrap(int32_t value, int32_t size) {
    return (value % size + size) % size;
}
// A table may leave it out.
int32_t StepsIn(int32_t frames, int32_t frames_of_each) {
    return std::max(frames, 0) / std::max(frames_of_each, 1);
}

}  // namespace

bool CompassArc::Holds(int32_t degrees) const {
    const int32_t end = start * sector, begin = end - length * sector;
    if (begin > 0) return degrees >= begin && degrees <= end;
    return degrees <= end || degrees >= begin + circle;
}

int32_t CompassArc::From(int32_t degrees) const {
    const int32_t way = Wrap(start * sector - length * sector / 2 - degrees, circle);
    return way > circle / 2 ? way - circle : way;
}

void CompassArc::Shrink(int32_t frames, int32_t frames_of_each) {
    length = std::max(length - StepsIn(frames, frames_of_each), 0);
}
void CompassArc::Turn(int32_t frames, int32_t frames_of_each) {
    start = Wrap(-StepsIn(frames, frames_of_each), sectors);
}

int32_t TurnedPointer(int32_t degrees, const engine::BigInt& first, const engine::BigInt& second,
                      const engine::BigInt& damage_of_degree) {
    const engine::BigInt turned = (first - second) / std::max<engine::BigInt>(damage_of_degree, 1);
    return Wrap(degrees - static_cast<int32_t>((turned % CompassArc::circle).ToLong()), CompassArc::circle);
}

}  // namespace game
