#pragma once

#include <cstdint>

namespace game {

// Days, weeks and months by the clock of this machine.
struct Calendar {
    // The days since 1970; the next one begins at midnight.
    static int64_t Today();
    static int64_t DayOf(int64_t time);  // in seconds since 1970
    // The weeks and months since 1970; the next week begins on Monday.
    static int64_t ThisWeek();
    static int64_t WeekOf(int64_t time);
    static int64_t ThisMonth();
};

}  // namespace game
