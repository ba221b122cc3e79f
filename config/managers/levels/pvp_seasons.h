#pragma once

#include <cstdint>

#include "base/serialization/row.h"
#include "config/records/mode_campaigns.h"

namespace game {

// The season that is played at that time, in seconds since 1970; null without one.
const PvpSeason* SeasonAt(const tolvi::Rows<PvpSeason>& seasons, int64_t seconds);
bool HasBegun(const PvpSeason& season, int64_t seconds);
// How long it still lasts, in seconds.
int64_t TimeLeftOf(const PvpSeason& season, int64_t seconds);

}  // namespace game
