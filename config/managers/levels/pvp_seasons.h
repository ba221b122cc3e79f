#pragma once

#include <cstdint>
#include <vector>

#include "base/serialization/row.h"
#include "config/records/mode_campaigns.h"

namespace game {

// {year, month, day, hour, minute, second} as a local time, in seconds since 1970; missing ones are the
// first.
int64_t SecondsOf(const std::vector<int32_t>& parts);
// The one that is played at that time; null without one.
const PvpSeason* SeasonAt(const tolvi::Rows<PvpSeason>& seasons, int64_t seconds);

}  // namespace game
