/*
 * Works out how long a route takes, where a team is on it and what arriving at once costs.
 * GetLegTime turns the table's seconds into ms; the total adds up the legs, and the progress
 * counts back from the arrival by that total, then walks the legs to find the current one. Nothing
 * is stored, so equal arguments give equal answers.
 */
#include "config/managers/lobby/guild_war_routes.h"

#include <algorithm>
#include <limits>

#include "config/managers/lookup.h"
#include "config/records/shared.h"

namespace game {

namespace {

constexpr int64_t ms = 1000;  // in a second

// -1 when it isn't there.
int32_t SequentialSearch(std::span<const int32_t> values, int32_t wanted) {
    const auto found = std::ranges::find(values, wanted);
    return found == values.end() ? -1 : static_cast<int32_t>(found - values.begin());
}

int64_t LegTimeOrReport(const GuildConfigVO& table, int32_t from_id, int32_t to_id) {
    const std::optional<int64_t> time = GuildWarRoutes::GetLegTime(table, from_id, to_id);
    if (!time)
        ReportMissing(engine::Concat("city route config error, city ", from_id, " cann't connect ", to_id));
    // A missing way counts 0 in the total and in the walk over the legs alike, which keeps the two
    // in step.
    return time.value_or(0);
}

}  // namespace

std::optional<int64_t> GuildWarRoutes::GetLegTime(const GuildConfigVO& table, int32_t from_id,
                                                  int32_t to_id) {
    const GuildWarCityVO* city = table.guild_war_city.Find(from_id);
    if (!city) return std::nullopt;
    // The two lists run in parallel: a neighbour's place in connected_city is also the place of
    // its time in arrival_time.
    const int32_t way = SequentialSearch(city->connected_city, to_id);
    if (way < 0 || static_cast<size_t>(way) >= city->arrival_time.size()) return std::nullopt;
    return ItemAt(city->arrival_time, way) * ms;
}

int64_t GuildWarRoutes::GetRouteTotalTime(const GuildConfigVO& table, std::span<const int32_t> cities) {
    int64_t total = 0;
    for (size_t leg = 0; leg + 1 < cities.size(); ++leg) {
        total += LegTimeOrReport(table, cities[leg], cities[leg + 1]);
    }
    return total;
}

RouteProgressInfo GuildWarRoutes::GetRouteProgress(const GuildConfigVO& table,
                                                   std::span<const int32_t> cities, int64_t end_time,
                                                   int64_t now) {
    const int64_t left = std::max<int64_t>(end_time, 0) - now;
    // With legs of 60 s and 30 s, arrival at 100000 and now at 40000, 60000 are left and 30000
    // have elapsed: half of leg 0.
    const int64_t elapsed = GetRouteTotalTime(table, cities) - left;
    int64_t begin = 0;
    for (size_t leg = 0; leg + 1 < cities.size(); ++leg) {
        const int64_t time = LegTimeOrReport(table, cities[leg], cities[leg + 1]);
        // Skipping legs without time also keeps the division from a zero divisor.
        if (time > 0 && elapsed < begin + time) {
            return {.walkedRouteIndex = static_cast<int32_t>(leg),
                    .arriveWalkedCityNeedTime = begin,
                    .arriveNextCityNeedTime = begin + time,
                    .InCurrentTwoCityNeedTime = time,
                    .walkedTimeInCurrentTwoCity = elapsed - begin,
                    .percent = static_cast<float>(elapsed - begin) / static_cast<float>(time)};
        }
        begin += time;
    }
    // Reached after arrival, or when no leg takes time; an empty route gives -1.
    return {.walkedRouteIndex = static_cast<int32_t>(cities.size()) - 1, .percent = 1};
}

int32_t GuildWarRoutes::GetFinishedRouteTime(const GuildConfigVO& table, std::span<const int32_t> cities,
                                             int64_t seconds) {
    // Arriving at the total means leaving at 0, so elapsed equals the given time.
    const int64_t end_time = GetRouteTotalTime(table, cities);
    return GetRouteProgress(table, cities, end_time, seconds * ms).walkedRouteIndex;
}

std::optional<int32_t> GuildWarRoutes::GetSpeedUpCost(const GuildConfigVO& table, int64_t end_time,
                                                      int64_t now) {
    constexpr int64_t most = std::numeric_limits<int32_t>::max();
    const ResourceCountVO* price = RowAt(table.team_speed_up, 0);
    const int64_t seconds_for_it = table.out_percentage;
    if (!price || seconds_for_it < 1) return std::nullopt;
    const int64_t seconds = std::clamp<int64_t>((std::max(end_time, now) - now) / ms, 0, most);
    // Rounds up: at 30 seconds a payment, 61 seconds take 3.
    const int64_t times = (seconds + seconds_for_it - 1) / seconds_for_it;
    return static_cast<int32_t>(std::min(times * price->count, most));
}

}  // namespace game
