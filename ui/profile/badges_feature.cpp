#include "app/feature.h"
#include "app/trials/hear.h"
#include "net/messages/honours.h"
#include "ui/canvases/hall_screens.h"
#include "ui/profile/achieve_tips_ui.h"
#include "ui/profile/badge_ui.h"

// Achievements of the player: messages about new ones, and badges on his page.
namespace game {

namespace {

void TellOfTrophies(const S2C_HonorsLevelUp& reached) {
    for (const S2C_HonorLevelUp& one : reached.honors)
        EVENT_DEFINE::SHOW_ACHIEVE_TIPS.Raise(one.type, one.new_level, one.count);
}
constexpr MessageHandler handlers[] = {On<S2C_MESSAGE_TYPE::HONOR_LEVEL_UP_SYNC, TellOfTrophies>()};
constexpr EventRow badge_events[] = {When<EVENT_DEFINE::SHOW_ACHIEVE_TIPS, AchieveTips::Add>()};
constexpr StoreRow stores[] = {StoreOf<AchieveTips>()};
constexpr HallScreenRow badge_screens[] = {HallScreen<BadgeUI>("mainui/social_badges", "badgeUIRoot")};

// ---- to look at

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
extern const Feature badges{.screens = badge_screens,
                            .handlers = handlers,
                            .trials = badge_trials,
                            .stores = stores,
                            .events = badge_events};
}

}  // namespace game
