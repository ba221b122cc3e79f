#include "app/text/game_clock.h"

#include "app/stores/belongings/offers.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "base/utils.h"
#include "config/managers/levels/pvp_level_campaign_config_manager.h"
#include "config/managers/levels/pvp_seasons.h"

namespace game {

namespace {

std::tm ServerDate() {
    return GameClock::GetDateTime(GameClock::GetServerCurrentMillSecond() / 1000);
}

bool IsWeekendDay(const std::tm& date) {
    return date.tm_wday == 5 || date.tm_wday == 6 || date.tm_wday == 0;
}

int32_t DaysSinceMonday(const std::tm& date) {
    return (date.tm_wday + 6) % 7;
}

// Days since 1970 of a date, wherever it is.
int64_t DayNumber(std::tm date) {
    date.tm_hour = date.tm_min = date.tm_sec = 0;
    return timegm(&date) / 86'400;
}

}  // namespace

int64_t GameClock::GetCurrentMillSecond() {
    return tolvi::Utils::GetCurrentMillisecond();
}
int64_t GameClock::GetCurrentSecond() {
    return tolvi::Utils::GetCurrentSecond();
}
int64_t GameClock::GetServerCurrentMillSecond() {
    return Server::Now();
}

std::tm GameClock::GetDateTime(int64_t seconds) {
    const std::time_t time = seconds;
    std::tm date{};
    localtime_r(&time, &date);
    return date;
}

int64_t GameClock::DaysBetween(int64_t first_seconds, int64_t second_seconds) {
    return DayNumber(GetDateTime(second_seconds)) - DayNumber(GetDateTime(first_seconds));
}

bool GameClock::IsWeekend() {
    return IsWeekendDay(GetDateTime(GetCurrentSecond()));
}

bool GameClock::IsInSameWeek(int64_t first_seconds, int64_t second_seconds) {
    const auto monday = [](int64_t seconds) {
        const std::tm date = GetDateTime(seconds);
        return DayNumber(date) - DaysSinceMonday(date);
    };
    return monday(first_seconds) == monday(second_seconds);
}

bool GameClock::IsCurrentTimeInRange(int32_t start_hour, int32_t end_hour) {
    const std::tm date = ServerDate();
    const int32_t now = date.tm_hour * 3'600 + date.tm_min * 60 + date.tm_sec;
    const bool has_begun = now >= start_hour * 3'600;
    const bool has_not_ended = now <= end_hour * 3'600;
    return end_hour < start_hour ? has_begun || has_not_ended : has_begun && has_not_ended;
}

bool GameClock::IsChildUse() {
    // Without a clock nobody knows.
    if (GetServerCurrentMillSecond() < 1'000) return false;
    const std::tm date = ServerDate();
    return IsWeekendDay(date) && date.tm_hour == 20;
}

int32_t GameClock::GetWeekIndexByYear(const std::tm& date) {
    return (date.tm_yday - DaysSinceMonday(date) + 6) / 7 + 1;
}

GameClock::Season GameClock::PresentSeason() {
    const int64_t now = GetServerCurrentMillSecond() / 1000;
    const PvpSeason* row = SeasonAt(PVPLevelCampaignConfigManager::Instance().GetPvpSeason(), now);
    return {row, row ? TimeLeftOf(*row, now) : 0};
}

int32_t GameClock::GetSeason() {
    const PvpSeason* season = PresentSeason().row;
    return season ? season->season_id : 1;
}

}  // namespace game
