#include "app/battles/prepare_battle.h"
#include "app/feature.h"
#include "net/messages/win_or_die.h"
#include "ui/battle/training/train_ui.h"

namespace game {

namespace {

constexpr CanvasRow canvases[] = {
    SceneCanvas<TrainBattleSceneCanvasUI>("train", -1),
    SceneCanvas<TrainBattleSceneCanvasUI>("pvp_train", -1),
    SceneCanvas<TrainBattleSceneCanvasUI>("endless_train", -1),
    SceneCanvas<TrainBattleSceneCanvasUI>("bsyz_train", -1),
};
namespace ask = C2S_MESSAGE_TYPE;
constexpr BattleRow battles[] = {
    {"train", StartTraining<GameMode::train, 7, ask::TRAIN_READY_FINISH>},
    {"pvp_train", StartTraining<GameMode::pvp_train, 1, ask::TRAIN_PVP_READY_FINISH>},
    {"bsyz_train", StartTraining<GameMode::bsyz_train, 1, ask::BSYZ_READY_FINISH>},
};
constexpr TrialRow trials[] = {Trial<TrainBattleSceneCanvasUI>("train/training", "workshop")};

}  // namespace

namespace features {
extern const Feature training{.canvases = canvases, .trials = trials, .battles = battles};
}

}  // namespace game
