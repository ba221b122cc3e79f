#include "app/feature.h"
#include "battle/loop/mode_family.h"
#include "ui/battle/notices/gold_boss_damage_ui.h"

namespace game {

namespace {

constexpr HudPartRow hud_parts[] = {HudPart<GoldBossDamageUI>(ModeFamily::with_cards)};

}  // namespace

namespace features {
extern const Feature gold_boss{.hud_parts = hud_parts};
}

}  // namespace game
