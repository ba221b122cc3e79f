#pragma once

#include <cstdint>
#include <optional>
#include <span>

#include "config/records/guild.h"

namespace game {

// How far a team is on its route. Times are in ms, the first two since it has left.
struct RouteProgressInfo {
    int32_t walkedRouteIndex = 0;          // the leg that it's on; at the end the place of the last city
    int64_t arriveWalkedCityNeedTime = 0;  // when this leg begins
    int64_t arriveNextCityNeedTime = 0;    // when it ends
    int64_t InCurrentTwoCityNeedTime = 0;
    int64_t walkedTimeInCurrentTwoCity = 0;
    float percent = 0;  // of this leg, from 0 to 1; below 0 before it has left

    bool operator==(const RouteProgressInfo&) const = default;
};

// What the tables say of teams that travel in the guild war, for the client and the server. A route is a list
// of cities. Ways have a direction: the one back may take longer. A leg without a way takes no time, after a
// report.
struct GuildWarRoutes {
    // Nothing without a way between the two.
    static std::optional<int64_t> GetLegTime(const GuildConfigVO& table, int32_t from_id, int32_t to_id);
    static int64_t GetRouteTotalTime(const GuildConfigVO& table, std::span<const int32_t> cities);
    // Of a team that reaches the last city at end_time.
    static RouteProgressInfo GetRouteProgress(const GuildConfigVO& table, std::span<const int32_t> cities,
                                              int64_t end_time, int64_t now);
    // The leg that a team is on so many seconds after it has left.
    static int32_t GetFinishedRouteTime(const GuildConfigVO& table, std::span<const int32_t> cities,
                                        int64_t seconds);

    // What it costs to be there at once; nothing when that isn't sold.
    static std::optional<int32_t> GetSpeedUpCost(const GuildConfigVO& table, int64_t end_time, int64_t now);
};

}  // namespace game
