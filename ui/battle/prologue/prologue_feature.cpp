#include "app/feature.h"
#include "ui/battle/hud/battle_ui.h"

namespace game {

namespace {

constexpr CanvasRow canvases[] = {SceneCanvas<SinglePrologueBattleSceneCanvasUI>("single_prologue", -1)};

// Each panel alone, over the recorded battle: ./run --screen single_prologue/shop_new_ui
constexpr TrialRow trials[] = {
    Trial<ShopUI>("single_prologue/shop_new_ui"),
    Trial<HeroBackPackUI>("single_prologue/hero_bp_ui"),
    Trial<EnemyIconUI>("single_prologue/enemyIconUI"),
};

}  // namespace

namespace features {
extern const Feature prologue{.canvases = canvases, .trials = trials};
}

}  // namespace game
