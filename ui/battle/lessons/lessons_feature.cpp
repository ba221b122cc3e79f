#include "app/feature.h"
#include "battle/loop/mode_family.h"
#include "ui/battle/lessons/arrow_guide_manager.h"
#include "ui/battle/lessons/battle_lesson_ui.h"
#include "ui/battle/lessons/lesson_hooks.h"

namespace game {

namespace {

constexpr HudPartRow hud_parts[] = {
    HudPart<LessonHooks>(ModeFamily::prologue | ModeFamily::gve),
    HudPart<BattleLessonUI>(ModeFamily::prologue | ModeFamily::gve),
};

constexpr StageRow parts[] = {OnStage<ArrowGuideManager>(StageLayer::Above)};

}  // namespace

namespace features {
extern const Feature lessons{.hud_parts = hud_parts, .stage = parts};
}

}  // namespace game
