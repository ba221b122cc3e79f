#include "app/feature.h"
#include "app/states/game_state_main.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/main/hero_preview_manager.h"
#include "ui/main/user_information_ui.h"

namespace game {

namespace {

constexpr HallScreenRow screens[] = {
    HallScreen<UserInformationUI>("mainui/user_information", "userInformationUIRoot"),
};
constexpr CanvasRow canvases[] = {
    SceneCanvas<HeroPreviewManager>("main", -1),
    SceneCanvas<MainSceneCanvasUI>("main"),
};
constexpr StateRow states[] = {
    GameState<GameStateMain>("GAME_STATE_MAIN"),
};

}  // namespace

namespace features {
extern const Feature hall{.screens = screens, .canvases = canvases, .states = states};
}

}  // namespace game
