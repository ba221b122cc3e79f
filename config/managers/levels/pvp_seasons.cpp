/*
 * Compares a moment in seconds with the start and end of season rows, which are converted with
 * SecondsOf at each call.
 */
#include "config/managers/levels/pvp_seasons.h"

#include "config/managers/lookup.h"
#include "config/managers/table_dates.h"

namespace game {

const PvpSeason* SeasonAt(const tolvi::Rows<PvpSeason>& seasons, int64_t seconds) {
    return FirstWhere(seasons, [&](const PvpSeason& season) {
        return SecondsOf(season.start_time) < seconds && seconds < SecondsOf(season.end_time);
    });
}

bool HasBegun(const PvpSeason& season, int64_t seconds) {
    return SecondsOf(season.start_time) <= seconds;
}

// Goes below zero once the season is over: with the end at 1000, second 1200 gives -200.
int64_t TimeLeftOf(const PvpSeason& season, int64_t seconds) {
    return SecondsOf(season.end_time) - seconds;
}

}  // namespace game
