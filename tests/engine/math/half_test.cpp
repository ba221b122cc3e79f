#include "engine/math/half.h"

#include <gtest/gtest.h>
#include <limits>

namespace engine {
namespace {

TEST(Half, IsTheNearest) {
    static constexpr struct {
        float value;
        uint16_t half;
    } cases[] = {
        {0, 0},
        {-0.0f, 0x8000},
        {1, 0x3C00},
        {-2, 0xC000},
        {0.1f, 0x2E66},
        {65504, 0x7BFF},
        {65519, 0x7BFF},
        {65520, 0x7C00},
        {std::numeric_limits<float>::infinity(), 0x7C00},
        {6.1035156e-5f, 0x0400},  // the smallest with all its digits
        {5.9604645e-8f, 0x0001},  // the smallest at all
        {2.9802322e-8f, 0x0000},  // half of it: to the even one
        {3.0e-8f, 0x0001},
        {1.00048828125f, 0x3C00},  // in the middle: to the even one
        {1.00146484375f, 0x3C02},
        {6.101e-5f, 0x0400},  // rounds up into it
    };
    for (const auto& [value, half] : cases) EXPECT_EQ(ToHalf(value), half) << value;
    EXPECT_GT(ToHalf(std::numeric_limits<float>::quiet_NaN()) & 0x7FFF, 0x7C00);
}

}  // namespace
}  // namespace engine
