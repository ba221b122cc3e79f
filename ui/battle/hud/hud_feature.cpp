#include "app/feature.h"
#include "ui/battle/hud/scene_animator.h"

namespace game {

namespace {

constexpr double long_enough = 3600;  // seconds, to look at it

void ShowExp(SceneAnimator& message) {
    message.Init("", "show", "+2", long_enough);
}
void ShowLevelUp(PopLevelUpSceneAnimator& message) {
    message.SetSteps({80, 20, 0, 0}, {60, 30, 10, 0});
    message.Init("", "show", "+2", long_enough);
}

// By these addresses the PopulationBlock takes them from the pool.
constexpr TrialRow trials[] = {
    Trial<SceneAnimator, ShowExp>("FX/UI_texiao/song_ge_tan_zi2"),
    Trial<PopLevelUpSceneAnimator, ShowLevelUp>("FX/UI_texiao/song_ge_tan_zi"),
};

}  // namespace

namespace features {
extern const Feature hud{.trials = trials};
}

}  // namespace game
