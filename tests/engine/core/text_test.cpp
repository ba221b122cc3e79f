/*
 * Checks that ParseNumber takes a text only as a whole, allowing space around it and one sign.
 */
#include "engine/core/text.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(ParseNumber, TakesOnlyAWholeTextThatFits) {
    int32_t number = -7;
    for (const char* text : {"", " ", "+", "+-5", "5 5", "5x", "0x5", "1.5", "3000000000"}) {
        EXPECT_FALSE(ParseNumber(text, number)) << text;
        // A refused text leaves the number as it was; 3000000000 is refused as beyond 2147483647.
        EXPECT_EQ(number, -7) << text;
    }
    EXPECT_TRUE(ParseNumber("-2147483648", number));
    EXPECT_EQ(number, INT32_MIN);
    EXPECT_TRUE(ParseNumber(" +5\n", number));
    EXPECT_EQ(number, 5);

    float measure = 0;
    EXPECT_TRUE(ParseNumber("1.5", measure));
    EXPECT_EQ(measure, 1.5f);
}

}  // namespace
}  // namespace engine
