#include "app/feature.h"
#include "net/messages/honours.h"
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

}  // namespace

namespace features {
extern const Feature badges{
    .screens = badge_screens, .handlers = handlers, .stores = stores, .events = badge_events};
}

}  // namespace game
