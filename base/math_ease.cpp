/*
 * Turns a type and a value into a point between start and end. Ease splits the type's number into
 * a family and a variant, and Along builds all three variants from the family's beginning alone.
 * Linear and spring have no variants and are worked out apart.
 */
#include "base/math_ease.h"

#include <algorithm>
#include <cmath>
#include <numbers>

namespace tolvi {

namespace {

constexpr float pi = std::numbers::pi_v<float>;

template <int power>
float Power(float t) {
    float result = 1;
    for (int i = 0; i < power; ++i) result *= t;
    return result;
}

float Sine(float t) {
    return 1 - std::cos(t * pi / 2);
}

float Expo(float t) {
    return std::exp2(10 * (t - 1));
}

float Circ(float t) {
    return 1 - std::sqrt(1 - t * t);
}

float Bounce(float t) {
    // Seen from the end: ever smaller arcs, each with its middle and its lowest point.
    constexpr float arcs[][3] = {
        {1, 0, 0}, {2, 1.5f, 0.75f}, {2.5f, 2.25f, 0.9375f}, {INFINITY, 2.625f, 0.984375f}};
    // For t = 0.5 the second arc applies: s is about -0.045, the height from the end 0.765625, and
    // the result 0.234375.
    const float from_end = 1 - t;
    for (const auto& [end, middle, lowest] : arcs) {
        if (from_end >= end / 2.75f) continue;
        const float s = from_end - middle / 2.75f;
        return 1 - (7.5625f * s * s + lowest);
    }
    return t;
}

template <bool in_and_out>
float Back(float t) {
    // Along halves the first half of an in-and-out curve, so that one swings further: either way
    // it dips about a tenth below the start.
    constexpr float overshoot = 1.70158f * (in_and_out ? 1.525f : 1);
    return t * t * ((overshoot + 1) * t - overshoot);
}

float Elastic(float t) {
    // The formula gives about -0.0005 at 0, so the ends are set exactly.
    if (t == 0 || t == 1) return t;
    return -std::exp2(10 * (t - 1)) * std::sin((t - 1 - 0.075f) * 2 * pi / 0.3f);
}

float AlongSpring(float t) {
    // Above 1, left would be negative and its power of 2.2 not a number.
    t = std::clamp(t, 0.0f, 1.0f);
    const float left = 1 - t;
    const float swing = std::sin(t * pi * (0.2f + 2.5f * t * t * t));
    return (t + std::pow(left, 2.2f) * swing) * (1 + 1.2f * left);
}

// How a curve begins. It ends the same way, turned round, and does both within half the time each.
struct Family {
    float (*in)(float t);
    float (*in_and_out)(float t);
};
constexpr Family before_linear[] = {
    {Power<2>, Power<2>}, {Power<3>, Power<3>}, {Power<4>, Power<4>}, {Power<5>, Power<5>},
    {Sine, Sine},         {Expo, Expo},         {Circ, Circ},
};
constexpr Family behind_spring[] = {{Bounce, Bounce}, {Back<false>, Back<true>}, {Elastic, Elastic}};

// Variant 0 is in, 1 out, 2 both. With Power<2> and t = 0.75 they give 0.5625, 0.9375 and 0.875.
float Along(const Family& family, int variant, float t) {
    if (variant == 0) return family.in(t);
    if (variant == 1) return 1 - family.in(1 - t);
    return t < 0.5f ? family.in_and_out(2 * t) / 2 : 1 - family.in_and_out(2 - 2 * t) / 2;
}

}  // namespace

float MathEase::Ease(MathEaseType type, float start, float end, float value) {
    constexpr int linear = static_cast<int>(MathEaseType::linear);
    constexpr int spring = static_cast<int>(MathEaseType::spring);
    const int number = static_cast<int>(type);
    if (number < 0 || type > MathEaseType::easeInOutElastic) return -1;
    float part;
    if (number < linear) {
        part = Along(before_linear[number / 3], number % 3, value);
    } else if (number == linear) {
        part = std::clamp(value, 0.0f, 1.0f);
    } else if (number == spring) {
        part = AlongSpring(value);
    } else {
        // The families behind spring count from 0 again: easeOutBack is 27, so 27 - 22 - 1 = 4
        // picks family 1, Back, and variant 1, out.
        part = Along(behind_spring[(number - spring - 1) / 3], (number - spring - 1) % 3, value);
    }
    return start + (end - start) * part;
}

}  // namespace tolvi
