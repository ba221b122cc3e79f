#include "engine/math/random.h"

#include "engine/core/error.h"

namespace engine {

int32_t SeededRandom::Range(int32_t min, int32_t max) {
    if (min == max) Throw(ErrorKind::Argument, "Nothing to draw from");
    const int64_t lower = std::min(min, max);
    const int64_t upper = std::max(min, max);
    return static_cast<int32_t>(lower + Next() % (upper - lower));
}

Fixed SeededRandom::Range(Fixed min, Fixed max) {
    const Fixed lower = std::min(min, max);
    const Fixed upper = std::max(min, max);
    const Fixed share = Fixed(Next()) / INT32_MAX;
    return (lower + share * (upper - lower)).ToInt();
}

}  // namespace engine
