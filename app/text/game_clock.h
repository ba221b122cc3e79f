#pragma once

#include <cstdint>
#include <ctime>
#include <string>

namespace game {

// What time it is, and what that means. Dates are those of the device; weeks begin on Monday.
struct GameClock {
    // Since 1970.
    static int64_t GetCurrentMillSecond();
    static int64_t GetCurrentSecond();
    static int64_t GetServerCurrentMillSecond();
    static int64_t GetServerCurrentSecond() { return GetServerCurrentMillSecond() / 1000; }

    // The local date of a time in seconds.
    static std::tm GetDateTime(int64_t seconds);

    static bool IsWeekend();  // Friday counts
    static bool IsThisWeek(int64_t seconds);
    // Whether nothing but a part of one week lies between them.
    static bool IsInSameWeek(int64_t start_seconds, int64_t end_seconds);
    static bool isSameDate(int64_t milliseconds_1, int64_t milliseconds_2);
    // Whether more hours have passed since then.
    static bool IsTimeOut(int64_t last_seconds, int32_t hours);
    // Whether more days lie between them.
    static bool IsTimeOut(int64_t creation_ms, int64_t now_ms, int32_t days);
    // By the server's clock. An end before the start is on the next day.
    static bool IsCurrentTimeInRange(int32_t start_hour, int32_t end_hour);

    // Whether minors may play now.
    static bool IsChildUse();

    // From 1.
    static int32_t GetWeekIndexByYear(const std::tm& date);
    // The id of the season that is played; 1 without one.
    static int32_t GetSeason();
    // Whole days until a date such as "2026/12/31 23:59:59" in universal time; 0 when it makes no sense.
    static int32_t GetActivityRestDay(const std::string& end);
};

}  // namespace game
