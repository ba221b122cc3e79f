#pragma once

#include <cmath>

namespace engine {

// How far something has come, from 0 to 1, after this part of its time. Any function will do.
using Easing = float (*)(float time);

namespace easing {

inline float Linear(float t) {
    return t;
}
inline float InQuad(float t) {
    return t * t;
}
inline float InCubic(float t) {
    return t * t * t;
}
inline float InExpo(float t) {
    return t <= 0 ? 0 : std::exp2(10 * t - 10);
}

// The same curve, backwards.
template <Easing In>
float Out(float t) {
    return 1 - In(1 - t);
}
// Half of the way like this, the other half backwards.
template <Easing In>
float InOut(float t) {
    return t < 0.5f ? In(2 * t) / 2 : 1 - In(2 - 2 * t) / 2;
}

inline constexpr Easing OutQuad = Out<InQuad>;
inline constexpr Easing OutCubic = Out<InCubic>;
inline constexpr Easing OutExpo = Out<InExpo>;
inline constexpr Easing InOutQuad = InOut<InQuad>;
inline constexpr Easing InOutCubic = InOut<InCubic>;
inline constexpr Easing InOutExpo = InOut<InExpo>;

}  // namespace easing

}  // namespace engine
