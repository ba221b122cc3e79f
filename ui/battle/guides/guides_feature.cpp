#include "app/feature.h"
#include "battle/loop/mode_family.h"
#include "ui/battle/guides/guide_set_task_ui.h"
#include "ui/tutorial/guide_ui.h"

// Hints in battles (app/tutorials/guide_manager.h).
namespace game {

namespace {

constexpr HudPartRow hud_parts[] = {
    HudPart<GuideUI>(ModeFamily::prologue | ModeFamily::gve | ModeFamily::pvp),
    HudPart<GuideSetTaskUI>(ModeFamily::prologue),
};

}  // namespace

namespace features {
extern const Feature guides{.hud_parts = hud_parts};
}

}  // namespace game
