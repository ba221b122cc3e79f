// For --screen: the choices of a training, and maps over the field of a battle.
#include <array>
#include <vector>

#include "app/feature.h"
#include "engine/core/text.h"
#include "engine/math/quaternion.h"
#include "engine/scene/runtime.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/camera_move.h"
#include "ui/battle/field/field_colors.h"
#include "ui/battle/field/preview_camera_move.h"
#include "ui/battle/training/preview_the_scene_ui.h"
#include "ui/battle/training/train_pickers.h"
#include "ui/battle/training/train_ui.h"

namespace game {

namespace {

constexpr std::array maps = {"meadow", "snow", "autumn", "steppe", "ember", "abyss"};
constexpr size_t seats = 4;

std::vector<PreviewCameraPos> ViewsOfSeats() {
    constexpr float pitch = 44, height = 34;
    const engine::Vec3 degrees = {pitch, 0, 0};
    const engine::Vec3 forward = engine::Quaternion::FromEuler(degrees) * engine::Vec3(0, 0, 1);
    PreviewCameraPos view{.degrees = degrees,
                          .default_click_hero_transform = forward * (height / forward.y),
                          .move_min_limit = {-100, 0, -100},
                          .move_max_limit = {100, 0, 100}};
    // Each has as many pads as the others.
    const auto& pads = BattleField::Instance().Pads();
    const size_t share = pads.size() / seats;
    for (size_t seat = 0; seat < seats; ++seat) {
        engine::Vec3 middle;
        for (size_t pad = seat * share; pad < (seat + 1) * share; ++pad)
            middle += pads[pad].place / static_cast<float>(share);
        view.default_transforms.push_back(middle + view.default_click_hero_transform);
    }
    return std::vector(seats, view);
}

void ShowMaps(PreviewTheSceneUI&) {
    for (size_t map = 0; map < maps.size(); ++map) {
        for (size_t part = 1; part <= seats; ++part)
            engine::Runtime::Current().DefineScene(
                engine::Concat("gve_scene_", map, "_sub_", part),
                [map](engine::Scene&) { MakeSeason(FieldColors::Of(maps[map])); });
    }
    CameraMove* battle = CameraMove::Current();
    if (!battle) return;
    battle->SetEnabled(false);
    battle->Object().Add<PreviewCameraMove>(ViewsOfSeats());
}

void ChooseHero(TrainUI& training) {
    constexpr int32_t of_first_page = 603600;
    training.hero_list_gob->ChooseHero(of_first_page);
}
void ChoosePerk(TrainUI& training) {
    constexpr int32_t of_first_page = 4;
    training.hykes_button->clicked.Raise();
    training.hykes_list_gob->ChooseHykes(of_first_page);
}

constexpr TrialRow trials[] = {
    Trial<TrainUI, ChooseHero>("train/training", "workshop"),
    Trial<TrainUI, ChoosePerk>("train/perks", "workshop"),
    Trial<PreviewTheSceneUI, ShowMaps>("test/preview_the_scene", "gve_robots"),
};

}  // namespace

namespace features {
extern const Feature training_trials{.trials = trials};
}

}  // namespace game
