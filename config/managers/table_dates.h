#pragma once

#include <cstdint>
#include <vector>

namespace game {

// A date as tables write it, {year, month, day, hour, minute, second}, as a local time in seconds since 1970;
// missing parts are the first.
int64_t SecondsOf(const std::vector<int32_t>& parts);

}  // namespace game
