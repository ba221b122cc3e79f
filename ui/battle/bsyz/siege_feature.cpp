#include "app/feature.h"
#include "battle/loop/mode_family.h"
#include "ui/battle/bsyz/siege_signs_ui.h"

namespace game {

namespace {

constexpr HudPartRow siege_hud[] = {HudPart<SiegeSignsUI>(ModeFamily::bsyz)};

}  // namespace

namespace features {
extern const Feature siege{.hud_parts = siege_hud};
}

}  // namespace game
