#include "app/feature.h"
#include "app/states/game_state_main.h"
#include "base/string_data.h"
#include "engine/templates/view_template.h"
#include "engine/ui/area.h"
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

// With everything that it will lead to.
void ShowWholeHall(MainUI& hall) {
    SceneObject& stage = SceneObject::Make("stage", hall.Object());
    stage.Add<engine::Area>(engine::AreaLayout::Fill());
    engine::MakeView<HeroPreviewManager>(stage).ShowPet(false);
    stage.MoveToBack();
    for (const auto button :
         {&MainUI::pvp_button, &MainUI::gve_button, &MainUI::endless_button, &MainUI::tower_button,
          &MainUI::hero_button, &MainUI::backpack_button, &MainUI::shop_button, &MainUI::guild_button,
          &MainUI::friend_button, &MainUI::mail_button, &MainUI::rank_button, &MainUI::chat_button,
          &MainUI::gift_button, &MainUI::season_button}) {
        (hall.*button).SetActive(true);
    }
    hall.start_button->SetLabel(tolvi::StringData::Instance().GetString("HALL_START"));
    hall.start_button->SetIcon("crossed-swords");
}
constexpr TrialRow trials[] = {Trial<MainUI, ShowWholeHall>("test/hall")};

}  // namespace

namespace features {
extern const Feature hall{.screens = screens, .canvases = canvases, .states = states, .trials = trials};
}

}  // namespace game
