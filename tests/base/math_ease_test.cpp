/*
 * Checks easing curves against a table of expected values and looks at what happens outside the
 * normal range. Ease takes a curve, a start, an end and a progress, and returns the eased value.
 * The table covers the 32 curves of MathEase from 0 to 1; the second test compares MathEase with
 * ECSMathEase beyond the ends.
 */
#include "base/math_ease.h"

#include <gtest/gtest.h>

namespace tolvi {
namespace {

TEST(MathEase, FollowsTheKnownCurves) {
    constexpr float values[] = {0, 0.1f, 0.3f, 0.5f, 0.8f, 0.95f, 1};
    // In the order of their numbers.
    constexpr float curves[32][7] = {
        {0.0000f, 0.0100f, 0.0900f, 0.2500f, 0.6400f, 0.9025f, 1.0000f},
        {0.0000f, 0.1900f, 0.5100f, 0.7500f, 0.9600f, 0.9975f, 1.0000f},
        {0.0000f, 0.0200f, 0.1800f, 0.5000f, 0.9200f, 0.9950f, 1.0000f},
        {0.0000f, 0.0010f, 0.0270f, 0.1250f, 0.5120f, 0.8574f, 1.0000f},
        {0.0000f, 0.2710f, 0.6570f, 0.8750f, 0.9920f, 0.9999f, 1.0000f},
        {0.0000f, 0.0040f, 0.1080f, 0.5000f, 0.9680f, 0.9995f, 1.0000f},
        {0.0000f, 0.0001f, 0.0081f, 0.0625f, 0.4096f, 0.8145f, 1.0000f},
        {0.0000f, 0.3439f, 0.7599f, 0.9375f, 0.9984f, 1.0000f, 1.0000f},
        {0.0000f, 0.0008f, 0.0648f, 0.5000f, 0.9872f, 1.0000f, 1.0000f},
        {0.0000f, 0.0000f, 0.0024f, 0.0312f, 0.3277f, 0.7738f, 1.0000f},
        {0.0000f, 0.4095f, 0.8319f, 0.9688f, 0.9997f, 1.0000f, 1.0000f},
        {0.0000f, 0.0002f, 0.0389f, 0.5000f, 0.9949f, 1.0000f, 1.0000f},
        {0.0000f, 0.0123f, 0.1090f, 0.2929f, 0.6910f, 0.9215f, 1.0000f},
        {0.0000f, 0.1564f, 0.4540f, 0.7071f, 0.9511f, 0.9969f, 1.0000f},
        {0.0000f, 0.0245f, 0.2061f, 0.5000f, 0.9045f, 0.9938f, 1.0000f},
        {0.0010f, 0.0020f, 0.0078f, 0.0312f, 0.2500f, 0.7071f, 1.0000f},
        {0.0000f, 0.5000f, 0.8750f, 0.9688f, 0.9961f, 0.9986f, 0.9990f},
        {0.0005f, 0.0020f, 0.0312f, 0.5000f, 0.9922f, 0.9990f, 0.9995f},
        {0.0000f, 0.0050f, 0.0461f, 0.1340f, 0.4000f, 0.6878f, 1.0000f},
        {0.0000f, 0.4359f, 0.7141f, 0.8660f, 0.9798f, 0.9987f, 1.0000f},
        {0.0000f, 0.0101f, 0.1000f, 0.5000f, 0.9583f, 0.9975f, 1.0000f},
        {0.0000f, 0.1000f, 0.3000f, 0.5000f, 0.8000f, 0.9500f, 1.0000f},
        {0.0000f, 0.3129f, 0.7614f, 1.0510f, 0.9724f, 1.0079f, 1.0000f},
        {0.0000f, 0.0119f, 0.0694f, 0.2344f, 0.6975f, 0.9811f, 1.0000f},
        {0.0000f, 0.0756f, 0.6806f, 0.7656f, 0.9400f, 0.9845f, 1.0000f},
        {0.0000f, 0.0300f, 0.0450f, 0.5000f, 0.8862f, 0.9941f, 1.0000f},
        {0.0000f, -0.0143f, -0.0802f, -0.0877f, 0.2942f, 0.7806f, 1.0000f},
        {0.0000f, 0.4088f, 0.9071f, 1.0877f, 1.0465f, 1.0039f, 1.0000f},
        {0.0000f, -0.0375f, -0.0788f, 0.5000f, 1.0926f, 1.0112f, 1.0000f},
        {0.0000f, 0.0020f, -0.0039f, -0.0156f, -0.1250f, 0.3536f, 1.0000f},
        {0.0000f, 1.2500f, 0.8750f, 1.0156f, 1.0020f, 0.9993f, 1.0000f},
        {0.0000f, -0.0010f, -0.0156f, 0.5000f, 0.9922f, 0.9990f, 1.0000f},
    };
    // The row number is cast to the enum, so a change in the enum's order has to move the rows
    // too. Row 0 at 0.3 is 0.3 * 0.3 = 0.09, and row 1 is 1 - 0.7 * 0.7 = 0.51.
    for (int type = 0; type < 32; ++type) {
        for (int i = 0; i < 7; ++i) {
            // The table is rounded to four places, so the tolerance has to cover up to 0.00005.
            // Results are not clamped: row 26 dips to -0.0877 on its way, and row 16 ends at
            // 0.999.
            EXPECT_NEAR(MathEase::Ease(static_cast<MathEaseType>(type), 0, 1, values[i]), curves[type][i],
                        1e-4)
                << "type " << type << " at " << values[i];
        }
    }
    // 10 + (30 - 10) * 0.25 = 15: the second number is the end, not the distance, which would give
    // 17.5.
    EXPECT_EQ(MathEase::Ease(MathEaseType::easeInQuad, 10, 30, 0.5f), 15);
    // -1 lies outside 5 to 6, so it can only be the answer for an unknown type.
    for (const int unknown : {-1, 32})
        EXPECT_EQ(MathEase::Ease(static_cast<MathEaseType>(unknown), 5, 6, 0), -1);
}

TEST(MathEase, OnlyOneOfTheTwoLinearCurvesStopsAtItsEnds) {
    EXPECT_EQ(MathEase::Ease(MathEaseType::linear, 0, 10, 1.5f), 10);
    EXPECT_EQ(MathEase::Ease(MathEaseType::linear, 0, 10, -0.5f), 0);
    // Progress goes on past the end: 10 * 1.5 = 15.
    EXPECT_EQ(ECSMathEase::Ease(ECSMathEaseType::linear, 0, 10, 1.5f), 15);
    EXPECT_EQ(ECSMathEase::Ease(ECSMathEaseType::linear, 0, 10, -0.5f), -5);
    // Unlike linear, spring stays at its end here.
    EXPECT_EQ(ECSMathEase::Ease(ECSMathEaseType::spring, 0, 1, 2), 1);
    EXPECT_EQ(MathEase::Linear(0, 10, 1.5f), 10);
    EXPECT_EQ(ECSMathEase::Linear(0, 10, 1.5f), 15);
}

}  // namespace
}  // namespace tolvi
