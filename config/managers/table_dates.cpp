#include "config/managers/table_dates.h"

#include <cstddef>
#include <ctime>

namespace game {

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

}  // namespace game
