// For --screen: badges for trophies and seasons.
#include "app/feature.h"
#include "app/trials/hear.h"
#include "net/messages/honours.h"
#include "ui/profile/achieve_tips_ui.h"
#include "ui/profile/badge_ui.h"

namespace game {

namespace {

void ShowTrophyBadges(BadgeUI& window) {
    window.Open(BadgeUI::achievements, {{.type = BadgeType::trophy, .id = 2}});
    S2C_HonorInfos honours;
    for (int32_t trophy = 1; trophy <= 7; ++trophy)
        honours.honors.push_back(
            {.honor_id = trophy, .level = trophy % 4, .time = 1'782'900'000'000 + trophy * 90'000'000ll});
    window.CallLater(0.2f, [honours] { Hear(S2C_MESSAGE_TYPE::BATTLE_HONOR, honours); });
}
void ShowSeasonBadges(BadgeUI& window) {
    window.Open(BadgeUI::honors, {{.type = BadgeType::season, .id = 2}});
    S2C_PVPSeasonInfos seasons;
    for (int32_t season = 1; season <= 3; ++season)
        seasons.season_infos.push_back({.season_id = season,
                                        .rank_level_info = {.rank_level = season + 2, .rank_star = 1},
                                        .time = 1'782'900'000'000});
    window.CallLater(0.2f,
                     [seasons] { Hear(S2C_MESSAGE_TYPE::HISTORY_SEASON_NOT_CONTAIN_CURRENT, seasons); });
}
void ShowTip(AchieveTipsUI&) {
    AchieveTips::Add(2, 2, 20);
    AchieveTips::Add(4, 1, 1);
}

constexpr TrialRow badge_trials[] = {
    Trial<BadgeUI, ShowTrophyBadges>("test/badges"),
    Trial<BadgeUI, ShowSeasonBadges>("test/season_badges"),
    Trial<AchieveTipsUI, ShowTip>("test/trophy_tip"),
};

}  // namespace

namespace features {
extern const Feature badges_trials{.trials = badge_trials};
}

}  // namespace game
