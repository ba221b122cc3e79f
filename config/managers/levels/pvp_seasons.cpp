#include "config/managers/levels/pvp_seasons.h"

#include <ctime>
#include <vector>

#include "config/managers/lookup.h"

namespace game {

namespace {

// {year, month, day, hour, minute, second} as a local time; missing ones are the first.
int64_t SecondsOf(const std::vector<int32_t>& parts) {
    const auto part = [&](size_t at, int32_t otherwise) { return at < parts.size() ? parts[at] : otherwise; };
    std::tm date{};
    date.tm_year = part(0, 1970) - 1900;
    date.tm_mon = part(1, 1) - 1;
    date.tm_mday = part(2, 1);
    date.tm_hour = part(3, 0);
    date.tm_min = part(4, 0);
    date.tm_sec = part(5, 0);
    date.tm_isdst = -1;
    return std::mktime(&date);
}

}  // namespace

const PvpSeason* SeasonAt(const tolvi::Rows<PvpSeason>& seasons, int64_t seconds) {
    const PvpSeason* found = nullptr;
    ForEachRow(seasons, [&](const PvpSeason& season) {
        if (!found && SecondsOf(season.start_time) < seconds && seconds < SecondsOf(season.end_time))
            found = &season;
    });
    return found;
}

bool HasBegun(const PvpSeason& season, int64_t seconds) {
    return SecondsOf(season.start_time) <= seconds;
}

int64_t TimeLeftOf(const PvpSeason& season, int64_t seconds) {
    return SecondsOf(season.end_time) - seconds;
}

}  // namespace game
