/*
 * Checks where a guild war team stands on its route and what speeding it up costs. The position is
 * worked out backwards: the total time of the legs less the time left until arrival is the time
 * already walked, and that falls into one leg. The map comes from Table(), built directly without
 * a file. Legs whose time is unknown count as taking none.
 */
#include "config/managers/lobby/guild_war_routes.h"

#include <gtest/gtest.h>
#include <limits>
#include <vector>

#include "config/records/shared.h"

namespace game {
namespace {

// A fixed moment in milliseconds. The clock is passed in as an argument, so the results do not
// depend on when the test runs.
constexpr int64_t now = 1'800'000'000'000;

// From 1 to 2 in 10 s, from there to 3 in 20 s, and back to 1 in 40 s. Nobody knows how long 3 to 1 takes.
GuildConfigVO Table() {
    GuildConfigVO table;
    // The two lists run side by side: the time at a position belongs to the city at the same
    // position. City 3 has two cities and one time, which leaves its way to 1 without a time.
    const auto add = [&](int32_t id, std::vector<int32_t> cities, std::vector<int32_t> seconds) {
        GuildWarCityVO& city = table.guild_war_city.Add(id);
        city.connected_city = std::move(cities);
        city.arrival_time = std::move(seconds);
    };
    add(1, {2}, {10});
    add(2, {1, 3}, {40, 20});
    add(3, {2, 1}, {20});
    return table;
}

TEST(GuildWarRoutes, TellHowFarATeamIs) {
    struct Case {
        std::vector<int32_t> cities;
        int64_t left;  // ms until it arrives
        RouteProgressInfo expected;
    };
    // In the first case the route takes 10 + 20 = 30 s and 5 s are left, so 25 s are walked. Leg 1
    // runs from 10,000 to 30,000 ms, lasts 20,000, and 15,000 of it are done, or 0.75. With
    // exactly 20,000 ms left leg 1 has just begun, and one millisecond more is still leg 0. An end
    // further off than the whole route gives negative progress on leg 0.
    const Case cases[] = {
        {{1, 2, 3}, 5'000, {1, 10'000, 30'000, 20'000, 15'000, 0.75f}},
        {{1, 2, 3}, 20'000, {1, 10'000, 30'000, 20'000, 0, 0}},
        {{1, 2, 3}, 20'001, {0, 0, 10'000, 10'000, 9'999, 0.9999f}},
        {{1, 2, 3}, 35'000, {0, 0, 10'000, 10'000, -5'000, -0.5f}},
        {{1, 2, 3}, 0, {.walkedRouteIndex = 2, .percent = 1}},
        {{2, 1}, 30'000, {0, 0, 40'000, 40'000, 10'000, 0.25f}},
        {{1}, 5'000, {.percent = 1}},
        {{}, 5'000, {.walkedRouteIndex = -1, .percent = 1}},
        // No way, no time, no city: what is left of the route is walked.
        {{1, 3, 2}, 10'000, {1, 0, 20'000, 20'000, 10'000, 0.5f}},
        {{2, 3, 1}, 10'000, {0, 0, 20'000, 20'000, 10'000, 0.5f}},
        {{77, 1, 2}, 5'000, {1, 0, 10'000, 10'000, 5'000, 0.5f}},
    };
    const GuildConfigVO table = Table();
    for (const Case& one : cases) {
        const RouteProgressInfo progress =
            GuildWarRoutes::GetRouteProgress(table, one.cities, now + one.left, now);
        EXPECT_EQ(progress, one.expected)
            << testing::PrintToString(one.cities) << ", " << one.left << " ms before the end: leg "
            << progress.walkedRouteIndex << ", " << progress.percent;
    }
    // The smallest end time minus now does not fit into 64 bits, so the difference must not be
    // taken blindly. Long past has to read as arrived, leg 2, and far ahead as still on leg 0.
    for (const int64_t end : {std::numeric_limits<int64_t>::min(), std::numeric_limits<int64_t>::max()}) {
        const int32_t leg =
            GuildWarRoutes::GetRouteProgress(table, std::vector{1, 2, 3}, end, now).walkedRouteIndex;
        EXPECT_EQ(leg, end < 0 ? 2 : 0);
    }
}

TEST(GuildWarRoutes, TellTheLegAfterSoManySeconds) {
    const GuildConfigVO table = Table();
    // A leg is finished in the very second its time is up: 9 is still leg 0 and 10 is leg 1, 29 is
    // leg 1 and 30 is 2, the end of the route, where it stays.
    const std::vector<int32_t> legs = {0, 0, 1, 1, 2, 2}, seconds = {0, 9, 10, 29, 30, 99};
    for (size_t i = 0; i < legs.size(); ++i) {
        EXPECT_EQ(GuildWarRoutes::GetFinishedRouteTime(table, std::vector{1, 2, 3}, seconds[i]), legs[i])
            << seconds[i];
    }
}

TEST(GuildWarRoutes, SellTheRestOfAWay) {
    GuildConfigVO table;
    // Used as a number of seconds here: each begun block of 60 costs the count of 10. 125 s make
    // three blocks and cost 30, while 120,999 ms are cut to 120 s, two blocks, and cost 20.
    table.out_percentage = 60;
    EXPECT_FALSE(GuildWarRoutes::GetSpeedUpCost(table, now + 125'000, now)) << "without a price";
    table.team_speed_up.Add().count = 10;
    // Holds the table by reference, so the change of out_percentage further down takes effect in
    // the last call.
    const auto cost = [&](int64_t end) { return GuildWarRoutes::GetSpeedUpCost(table, end, now); };
    EXPECT_EQ(cost(now + 125'000), 30);
    EXPECT_EQ(cost(now + 120'999), 20) << "begun seconds are free";
    EXPECT_EQ(cost(now - 500'000), 0);
    // The seconds stop at the largest int32_t, 2,147,483,647. That makes 35,791,395 begun blocks
    // of 60, times 10.
    EXPECT_EQ(cost(std::numeric_limits<int64_t>::max()), 357'913'950);
    // A block length of 0 cannot be divided by, so there is no price at all, which is different
    // from a price of 0.
    table.out_percentage = 0;
    EXPECT_FALSE(cost(now + 125'000));
}

}  // namespace
}  // namespace game
