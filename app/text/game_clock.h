#pragma once

#include <cstdint>
#include <ctime>

namespace game {

struct PvpSeason;

// What time it is, and what that means. Dates are those of the device; weeks begin on Monday.
struct GameClock {
    // Since 1970.
    static int64_t GetCurrentMillSecond();
    static int64_t GetCurrentSecond();
    static int64_t GetServerCurrentMillSecond();

    // The local date of a time in seconds.
    static std::tm GetDateTime(int64_t seconds);
    // A day that has begun counts.
    static int64_t DaysIn(int64_t seconds) { return (seconds + 86'399) / 86'400; }
    // How many midnights lie between them; below 0 when the first is the later one.
    static int64_t DaysBetween(int64_t first_seconds, int64_t second_seconds);

    static bool IsWeekend();  // Friday counts
    static bool IsThisWeek(int64_t seconds) { return IsInSameWeek(seconds, GetCurrentSecond()); }
    static bool IsInSameWeek(int64_t first_seconds, int64_t second_seconds);
    static bool isSameDate(int64_t first_ms, int64_t second_ms) {
        return DaysBetween(first_ms / 1000, second_ms / 1000) == 0;
    }
    // Whether more days lie between them.
    static bool IsTimeOut(int64_t creation_ms, int64_t now_ms, int32_t days) {
        return now_ms - creation_ms > days * int64_t{86'400'000};
    }
    // Whether more hours have passed since.
    static bool IsTimeOut(int64_t last_seconds, int32_t hours) {
        return GetCurrentSecond() - last_seconds > hours * int64_t{3'600};
    }
    // By the server's clock. An end before the start is on the next day.
    static bool IsCurrentTimeInRange(int32_t start_hour, int32_t end_hour);
    // Whether minors may play now.
    static bool IsChildUse();

    // From 1.
    static int32_t GetWeekIndexByYear(const std::tm& date);
    // The season that is played, and the seconds until its end; null without one. The server tells that end
    // with the pass, as the table's dates are those of the device's time zone.
    struct Season {
        const PvpSeason* row;
        int64_t left;
    };
    static Season PresentSeason();
    // Its id; 1 without one.
    static int32_t GetSeason();
};

}  // namespace game
