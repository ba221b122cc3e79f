#pragma once

#include <gtest/gtest.h>

#include "engine/math/vector.h"

namespace engine {

inline void PrintTo(Vec3 v, std::ostream* out) {
    *out << '(' << v.x << ' ' << v.y << ' ' << v.z << ')';
}

inline void ExpectNear(Vec3 actual, Vec3 expected, float tolerance = 1e-5F) {
    EXPECT_LE(Distance(actual, expected), tolerance)
        << testing::PrintToString(actual) << " is not " << testing::PrintToString(expected);
}

}  // namespace engine
