#include "app/feature.h"
#include "ui/battle/hud/battle_ui.h"

namespace game {

namespace {

constexpr CanvasRow canvases[] = {SceneCanvas<SinglePrologueBattleSceneCanvasUI>("single_prologue", -1)};

}  // namespace

namespace features {
extern const Feature prologue{.canvases = canvases};
}

}  // namespace game
