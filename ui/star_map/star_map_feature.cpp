#include "app/feature.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "net/messages/endless.h"
#include "ui/star_map/endless_skill_pop_ui.h"
#include "ui/star_map/star_map_ui.h"

namespace game {

namespace {

namespace answer = S2C_MESSAGE_TYPE;

constexpr HallScreenRow screens[] = {
    HallScreen<StarMapUI>("mainui/secret_code", "endlessBookUIRoot"),
    HallScreen<EndlessSkillPopUI>("mainui/endless_skill", "endlessSkillPopUIRoot"),
};
constexpr MessageHandler handlers[] = {
    On<answer::GET_ENDLESS_ESOTERICA_INFO, &StarPages::Take>(),
    On<answer::ENDLESS_ESOTERICA_TALENT_UPLEVEL, &StarPages::TakeChange>(),
    On<answer::ENDLESS_ESOTERICA_TALENT_RESET, &StarPages::TakeChange>(),
};
constexpr EventRow events[] = {When<EVENT_DEFINE::OPEN_STAR_MAP, StarMapUI::OpenFor>()};

}  // namespace

namespace features {
extern const Feature star_map{.screens = screens, .handlers = handlers, .events = events};
}

}  // namespace game
