/*
 * Names the easing curves and offers them in two ways: by a type known only at run time, through
 * Ease, or by a fixed name. NamedCurves makes the fixed names once for both classes, and each name
 * leads back to the Ease of the class it was taken from. ECSMathEase handles linear itself and
 * passes every other type on to MathEase.
 */
#pragma once

#include <cstdint>

namespace tolvi {

// The numbers stand in configuration tables.
enum class MathEaseType : int32_t {
    // Up to linear the types come in threes, in, out and both, in the order of the families in
    // before_linear. Ease divides by 3 to find the family, so easeInOutCubic, 5, is family 1 and
    // variant 2. A type put in between would shift all later numbers, and with them what the
    // tables mean.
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
    // Linear is 21 and spring 22. They stand outside the threes, and Ease uses them as the borders
    // between its two tables.
    linear,
    spring,
    // From here the threes start anew, in the order of behind_spring.
    easeInBounce,
    easeOutBounce,
    easeInOutBounce,
    easeInBack,
    easeOutBack,
    easeInOutBack,
    easeInElastic,
    easeOutElastic,
    // Ease takes this as the last valid number: a type added behind it would get -1 until that
    // check moves too.
    easeInOutElastic,
};
using ECSMathEaseType = MathEaseType;

// Each curve of a class under its own name: MathEase::EInOutCirc(start, end, value).
template <class Class>
class NamedCurves {
    // Binds the type at compile time, which leaves a plain function of three numbers. Class must
    // have a static Ease that takes the type first.
    template <MathEaseType type>
    static float Named(float start, float end, float value) {
        return Class::Ease(type, start, end, value);
    }
    using Curve = float (*)(float start, float end, float value);

  public:
    // These are function pointers, so a curve can be kept or passed on without its type. Each must
    // name the type that matches it, since nothing else ties the two together.
    static constexpr Curve EInQuad = Named<MathEaseType::easeInQuad>;
    static constexpr Curve EOutQuad = Named<MathEaseType::easeOutQuad>;
    static constexpr Curve EInOutQuad = Named<MathEaseType::easeInOutQuad>;
    static constexpr Curve EInCubic = Named<MathEaseType::easeInCubic>;
    static constexpr Curve EOutCubic = Named<MathEaseType::easeOutCubic>;
    static constexpr Curve EInOutCubic = Named<MathEaseType::easeInOutCubic>;
    static constexpr Curve EInQuart = Named<MathEaseType::easeInQuart>;
    static constexpr Curve EOutQuart = Named<MathEaseType::easeOutQuart>;
    static constexpr Curve EInOutQuart = Named<MathEaseType::easeInOutQuart>;
    static constexpr Curve EInQuint = Named<MathEaseType::easeInQuint>;
    static constexpr Curve EOutQuint = Named<MathEaseType::easeOutQuint>;
    static constexpr Curve EInOutQuint = Named<MathEaseType::easeInOutQuint>;
    static constexpr Curve EInSine = Named<MathEaseType::easeInSine>;
    static constexpr Curve EOutSine = Named<MathEaseType::easeOutSine>;
    static constexpr Curve EInOutSine = Named<MathEaseType::easeInOutSine>;
    static constexpr Curve EInExpo = Named<MathEaseType::easeInExpo>;
    static constexpr Curve EOutExpo = Named<MathEaseType::easeOutExpo>;
    static constexpr Curve EInOutExpo = Named<MathEaseType::easeInOutExpo>;
    static constexpr Curve EInCirc = Named<MathEaseType::easeInCirc>;
    static constexpr Curve EOutCirc = Named<MathEaseType::easeOutCirc>;
    static constexpr Curve EInOutCirc = Named<MathEaseType::easeInOutCirc>;
    static constexpr Curve Linear = Named<MathEaseType::linear>;
    static constexpr Curve Spring = Named<MathEaseType::spring>;
    static constexpr Curve EInBounce = Named<MathEaseType::easeInBounce>;
    static constexpr Curve EOutBounce = Named<MathEaseType::easeOutBounce>;
    static constexpr Curve EInOutBounce = Named<MathEaseType::easeInOutBounce>;
    static constexpr Curve EInBack = Named<MathEaseType::easeInBack>;
    static constexpr Curve EOutBack = Named<MathEaseType::easeOutBack>;
    static constexpr Curve EInOutBack = Named<MathEaseType::easeInOutBack>;
    static constexpr Curve EInElastic = Named<MathEaseType::easeInElastic>;
    static constexpr Curve EOutElastic = Named<MathEaseType::easeOutElastic>;
    static constexpr Curve EInOutElastic = Named<MathEaseType::easeInOutElastic>;
};

// For movement that is only seen, never for a battle.
class MathEase : public NamedCurves<MathEase> {
  public:
    // From start to end as the value goes from 0 to 1; beyond that the curve goes on, but for linear and
    // spring. -1 for an unknown type.
    static float Ease(MathEaseType type, float start, float end, float value);
};

// The same, but linear goes on as well.
class ECSMathEase : public NamedCurves<ECSMathEase> {
  public:
    // From 0 to 10 with a value of 1.5, linear gives 15 here, where MathEase stops at 10. Spring
    // still stops at its ends.
    static float Ease(ECSMathEaseType type, float start, float end, float value) {
        return type == ECSMathEaseType::linear ? start + (end - start) * value
                                               : MathEase::Ease(type, start, end, value);
    }
};

}  // namespace tolvi
