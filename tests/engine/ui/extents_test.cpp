#include "engine/ui/extents.h"

#include <gtest/gtest.h>
#include <numeric>
#include <random>

namespace engine {
namespace {

TEST(Extents, AnswerLikeASum) {
    std::mt19937 random(7);
    for (const int count : {0, 1, 2, 7, 8, 100}) {
        std::vector<float> lengths(static_cast<size_t>(count));
        for (float& length : lengths) length = static_cast<float>(random() % 50 + 1);
        Extents extents;
        extents.Assign(lengths);
        for (int changes = 0; changes < 20 && count > 0; ++changes) {
            const size_t line = random() % lengths.size();
            lengths[line] = static_cast<float>(random() % 50 + 1);
            extents.SetLength(static_cast<int>(line), lengths[line]);
        }
        double start = 0;
        for (int line = 0; line < count; ++line) {
            EXPECT_EQ(extents.Start(line), start);
            EXPECT_EQ(extents.At(start), line);
            start += lengths[static_cast<size_t>(line)];
            EXPECT_EQ(extents.At(start - 0.5), line);
        }
        EXPECT_EQ(extents.Total(), start);
        EXPECT_EQ(extents.At(-10), 0);
        EXPECT_EQ(extents.At(start + 10), std::max(0, count - 1));
    }
}

}  // namespace
}  // namespace engine
