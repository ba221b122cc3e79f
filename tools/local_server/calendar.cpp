#include "tools/local_server/calendar.h"

#include <ctime>

namespace game {

int64_t Calendar::Today() {
    return DayOf(std::time(nullptr));
}

int64_t Calendar::DayOf(int64_t time) {
    const std::time_t moment = time;
    std::tm date{};
    localtime_r(&moment, &date);
    date.tm_hour = date.tm_min = date.tm_sec = 0;
    return timegm(&date) / (24 * 60 * 60);
}

int64_t Calendar::ThisWeek() {
    return WeekOf(std::time(nullptr));
}

int64_t Calendar::WeekOf(int64_t time) {
    constexpr int64_t first = 3;  // 1970 began on a Thursday
    return (DayOf(time) + first) / 7;
}

int64_t Calendar::ThisMonth() {
    const std::time_t now = std::time(nullptr);
    std::tm date{};
    localtime_r(&now, &date);
    return (date.tm_year - 70) * 12 + date.tm_mon;
}

}  // namespace game
