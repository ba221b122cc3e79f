#pragma once

#include <cstdint>

namespace tolvi {

// The numbers stand in configuration tables.
enum class MathEaseType : int32_t {
    easeInQuad,
    easeOutQuad,
    easeInOutQuad,
    easeInCubic,
    easeOutCubic,
    easeInOutCubic,
    easeInQuart,
    easeOutQuart,
    easeInOutQuart,
    easeInQuint,
    easeOutQuint,
    easeInOutQuint,
    easeInSine,
    easeOutSine,
    easeInOutSine,
    easeInExpo,
    easeOutExpo,
    easeInOutExpo,
    easeInCirc,
    easeOutCirc,
    easeInOutCirc,
    linear,
    spring,
    easeInBounce,
    easeOutBounce,
    easeInOutBounce,
    easeInBack,
    easeOutBack,
    easeInOutBack,
    easeInElastic,
    easeOutElastic,
    easeInOutElastic,
};
using ECSMathEaseType = MathEaseType;

// For movement that is only seen, never for a battle.
class MathEase {
  public:
    // From start to end as the value goes from 0 to 1; beyond that the curve goes on, but for linear and
    // spring. -1 for an unknown type.
    static float Ease(MathEaseType type, float start, float end, float value);
};

// The same, but linear goes on as well.
class ECSMathEase {
  public:
    static float Ease(ECSMathEaseType type, float start, float end, float value) {
        return type == ECSMathEaseType::linear ? start + (end - start) * value
                                               : MathEase::Ease(type, start, end, value);
    }
};

}  // namespace tolvi
