#include "app/text/time_texts.h"

#include <algorithm>
#include <cstdio>
#include <ctime>

#include "app/stores/settings.h"
#include "app/text/game_clock.h"
#include "app/text/labels.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "engine/core/text.h"

namespace game {

using engine::Concat;

namespace {

constexpr int64_t minute_ms = 60'000;
constexpr int64_t hour_ms = 60 * minute_ms;

std::string TwoDigits(int64_t number) {
    return Concat(number < 10 ? "0" : "", number);
}

enum Unit { Day, Hour, Minute, Second };
constexpr struct {
    int64_t seconds;
    int64_t most;  // in the next larger one
    const char* name;
} units[] = {{86'400, INT64_MAX, "SYSTEM_TIPS_50"},
             {3'600, 24, "SYSTEM_TIPS_110"},
             {60, 60, "SYSTEM_TIPS_52"},
             {1, 60, "SYSTEM_TIPS_53"}};

int64_t Count(int64_t seconds, Unit unit) {
    return std::max<int64_t>(seconds, 0) / units[unit].seconds % units[unit].most;
}
// The largest one that is there, at most `largest`.
Unit FirstOf(int64_t seconds, Unit largest) {
    int unit = largest;
    while (unit < Second && Count(seconds, Unit(unit)) == 0) ++unit;
    return Unit(unit);
}

std::string Duration(int64_t seconds, Unit first, Unit last, std::string (*digits)(int64_t) = TwoDigits) {
    std::string text;
    for (int unit = first; unit <= last; ++unit) {
        text += digits(Count(seconds, Unit(unit))) + TextOf(units[unit].name);
    }
    return text;
}

}  // namespace

std::string TimeTexts::GetTimeDownSec(int64_t seconds) {
    seconds = std::max<int64_t>(seconds, 0);
    return Concat(TwoDigits(seconds / 3'600), ":", TwoDigits(Count(seconds, Minute)), ":",
                  TwoDigits(Count(seconds, Second)));
}

std::string TimeTexts::GetSecondDesc(int32_t seconds) {
    seconds = std::max(seconds, 0);
    return Concat(TwoDigits(seconds / 60), ":", TwoDigits(seconds % 60));
}

std::string TimeTexts::TimeToString(int32_t seconds) {
    seconds = std::max(seconds, 0);
    return Concat(seconds / 60, ":", TwoDigits(seconds % 60));
}

std::string TimeTexts::GetTimeDownWithDay(int64_t seconds, Form form) {
    const Unit first = FirstOf(seconds, Day);
    switch (form) {
        case Form::Full:
            break;
        case Form::Short:
            if (first == Day) return Duration(seconds, Day, Hour);
            return Duration(seconds, std::min(first, Minute), Second);
        case Form::WithoutSeconds: {
            const Unit shown = std::min(first, Minute);
            return Duration(seconds, shown, std::min(Unit(shown + 1), Minute));
        }
        case Form::FromFirst:
            return Duration(seconds, first, Second);
    }
    return Duration(seconds, Day, Second);
}

std::string TimeTexts::GetTimeDownWithHMorMS(int64_t seconds) {
    const bool has_hours = Count(seconds, Hour) > 0;
    return has_hours ? Duration(seconds, Hour, Minute) : Duration(seconds, Minute, Second);
}

std::string TimeTexts::GetTimeDownWithHMS(int64_t seconds, Form form) {
    const bool is_short = form == Form::Short && Count(seconds, Hour) == 0;
    return Duration(seconds, is_short ? Minute : Hour, Second);
}

std::string TimeTexts::GetRecordControlTime(int64_t seconds) {
    return Duration(seconds, FirstOf(seconds, Hour), Second, [](int64_t number) { return Concat(number); });
}

std::string TimeTexts::GetOfflineTime(int64_t offline, Most most) {
    const int64_t passed = std::max<int64_t>(GameClock::GetServerCurrentMillSecond() - offline, 0);
    if (passed < 61 * minute_ms) return Concat(passed / minute_ms, TextOf("SYSTEM_TIPS_275"));
    const int64_t hours = passed / hour_ms;
    if (hours < 25) return Concat(hours, TextOf("SYSTEM_TIPS_273"));
    const int64_t days = (hours + 23) / 24;
    return Concat(most == Most::SevenDays ? std::min<int64_t>(days, 7) : days, TextOf("SYSTEM_TIPS_274"));
}

std::string TimeTexts::GetExpireTime(int64_t time) {
    const int64_t hours = std::max<int64_t>(time - GameClock::GetServerCurrentMillSecond(), 0) / hour_ms;
    if (hours < 25) return Concat(hours, TextOf("SYSTEM_TIPS_110"));
    return Concat((hours + 23) / 24, TextOf("SYSTEM_TIPS_276"));
}

std::string TimeTexts::GetMomentText(int64_t time) {
    const std::tm date = GameClock::GetDateTime(time / 1000);
    const std::string day = Concat(TwoDigits(date.tm_mon + 1), "-", TwoDigits(date.tm_mday));
    if (date.tm_year != GameClock::GetDateTime(GameClock::GetCurrentSecond()).tm_year)
        return Concat(date.tm_year + 1900, "-", day);
    return Concat(day, " ", TwoDigits(date.tm_hour), ":", TwoDigits(date.tm_min));
}

std::string TimeTexts::GetDateText(int64_t time, char between) {
    const std::tm date = GameClock::GetDateTime(time / 1000);
    return Concat(date.tm_year + 1900, between, TwoDigits(date.tm_mon + 1), between, TwoDigits(date.tm_mday));
}

std::string TimeTexts::GetDateTimeText(int64_t time) {
    const std::tm date = GameClock::GetDateTime(time / 1000);
    return Concat(GetDateText(time), " ", TwoDigits(date.tm_hour), ":", TwoDigits(date.tm_min));
}

std::string TimeTexts::GetChatTimeDesc(int64_t msg_time, int64_t last_msg_time) {
    const int64_t gap = msg_time - last_msg_time;
    if (gap < SettingOr(SYSTEMCONFIG_ID::CHAT_INTERVAL_TIME, 5) * 60) return {};

    const std::tm date = GameClock::GetDateTime(msg_time);
    const std::string label = Concat(TwoDigits(date.tm_hour), ":", TwoDigits(date.tm_min));
    const int64_t days = GameClock::DaysBetween(msg_time, GameClock::GetCurrentSecond());
    if (days <= 0) return gap < 5 * 60 ? std::string() : label;
    if (days == 1) return Concat(TextOf("SYSTEM_TIPS_663"), " ", label);
    if (days <= 7) {
        // Sunday is the first.
        const std::string day =
            tolvi::StringData::Instance().GetStringOffset("SYSTEM_TIPS_664", date.tm_wday);
        return Concat(day, " ", label);
    }
    const std::vector<std::string> numbers = {Concat(date.tm_year + 1900), Concat(date.tm_mon + 1),
                                              Concat(date.tm_mday)};
    return Concat(TextOf("SYSTEM_TIPS_661", numbers), " ", label);
}

std::string TimeTexts::GetTimeDesc(int32_t start_hour, int32_t end_hour) {
    const bool is_next_day = start_hour >= end_hour;
    return Concat(TwoDigits(start_hour), ":00 - ",
                  is_next_day ? Concat(TextOf("SYSTEM_TIPS_396"), end_hour) : TwoDigits(end_hour), ":00");
}

std::string TimeTexts::GetAccept_Order_State_TimeDesc(int32_t start_hour, int32_t end_hour) {
    return Concat(TwoDigits(start_hour), ":00 ", TextOf("SYSTEM_TIPS_395"), " ", TwoDigits(end_hour), ":00");
}

std::string TimeTexts::GetPeriodDesc(const std::vector<int32_t>& week_days) {
    std::string text;
    for (size_t first = 0, last = 0; first < week_days.size(); first = ++last) {
        while (last + 1 < week_days.size() && week_days[last + 1] == week_days[last] + 1) ++last;
        if (first > 0) text += ",";
        text += Labels::GetWeekDayName(week_days[first]);
        if (last > first) text += last - first > 1 ? TextOf("SYSTEM_TIPS_395") : ",";
        if (last > first) text += Labels::GetWeekDayName(week_days[last]);
    }
    return text;
}

std::string TimeTexts::GetSeasonTimeFormat(const std::vector<int32_t>& times) {
    return times.size() < 3 ? std::string() : Concat(times[0], "/", times[1], "/", times[2]);
}

std::string TimeTexts::GetSeasonTime(const std::vector<int32_t>& times) {
    if (times.size() < 2) return {};
    return Concat(times[0], TextOf("SYSTEM_TIPS_393"), times[1], TextOf("SYSTEM_TIPS_392"));
}

}  // namespace game
