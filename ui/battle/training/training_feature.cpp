#include "app/battles/prepare_battle.h"
#include "app/feature.h"
#include "battle/loop/mode_family.h"
#include "net/messages/battle.h"
#include "net/messages/win_or_die.h"
#include "ui/battle/training/replay_ui.h"
#include "ui/battle/training/train_ui.h"

namespace game {

namespace {

constexpr CanvasRow canvases[] = {
    SceneCanvas<TrainBattleSceneCanvasUI>("train", -1),
    SceneCanvas<TrainBattleSceneCanvasUI>("pvp_train", -1),
    SceneCanvas<TrainBattleSceneCanvasUI>("endless_train", -1),
    SceneCanvas<TrainBattleSceneCanvasUI>("bsyz_train", -1),
};
constexpr HudPartRow hud_parts[] = {HudPart<ReplayUI>(ModeFamily::gve | ModeFamily::endless)};

namespace ask = C2S_MESSAGE_TYPE;
constexpr BattleRow battles[] = {
    {"train", StartTraining<GameMode::train, 7, ask::TRAIN_READY_FINISH>},
    {"pvp_train", StartTraining<GameMode::pvp_train, 1, ask::TRAIN_PVP_READY_FINISH>},
    {"bsyz_train", StartTraining<GameMode::bsyz_train, 1, ask::BSYZ_READY_FINISH>},
};

}  // namespace

namespace features {
extern const Feature training{.canvases = canvases, .hud_parts = hud_parts, .battles = battles};
}

}  // namespace game
