#pragma once

#include <cstdint>
#include <string>
#include <vector>

namespace game {

// Durations and dates as players read them. Durations below 0 read as 0.
struct TimeTexts {
    // Which units a duration is told in.
    enum class Form {
        Full,            // days, hours, minutes, seconds
        Short,           // days and hours; below a day: hours to seconds; below an hour: minutes and seconds
        WithoutSeconds,  // the first two of days, hours and minutes
        FromFirst,       // from the first that is not 0, down to the seconds; with days: all
    };

    // "100:05:09": hours, minutes, seconds.
    static std::string GetTimeDownMillSec(int64_t milliseconds) {
        return GetTimeDownSec(milliseconds / 1000);
    }
    static std::string GetTimeDownSec(int64_t seconds);
    // "75:09": minutes, seconds.
    static std::string GetSecondDesc(int32_t seconds);
    static std::string TimeToString(int32_t seconds);  // without a leading 0

    // With the names of the units.
    static std::string GetTimeDownWithDay(int64_t seconds, Form form);
    static std::string GetTimeDownWithHMorMS(int64_t seconds);
    static std::string GetTimeDownWithHMS(int64_t seconds, Form form);
    static std::string GetRecordControlTime(int64_t seconds);  // without leading zeros

    // How long ago somebody left, and how long something is kept. Times in ms.
    enum class Most { None, SevenDays };
    static std::string GetOfflineTime(int64_t offline, Most most);
    static std::string GetExpireTime(int64_t time);
    // "12-22 18:00"; of another year "2025-12-22". Time in ms.
    static std::string GetMomentText(int64_t time);
    static std::string GetDateText(int64_t time, char between = '/');  // "2025/12/22", of a time in ms
    static std::string GetDateTimeText(int64_t time);                  // "2025/12/22 18:00"

    // What stands above a chat message; empty soon after the last one. Times in seconds.
    static std::string GetChatTimeDesc(int64_t msg_time, int64_t last_msg_time);

    // "09:00 - 18:00"
    static std::string GetTimeDesc(int32_t start_hour, int32_t end_hour);
    static std::string GetAccept_Order_State_TimeDesc(int32_t start_hour, int32_t end_hour);
    // Days from 1 to 7 in their order, those that follow one another as a range.
    static std::string GetPeriodDesc(const std::vector<int32_t>& week_days);
    // From {year, month, day}.
    static std::string GetSeasonTimeFormat(const std::vector<int32_t>& times);
    static std::string GetSeasonTime(const std::vector<int32_t>& times);  // without the day
};

}  // namespace game
