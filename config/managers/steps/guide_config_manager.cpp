#include "config/managers/steps/guide_config_manager.h"

namespace game {

void GuideConfigManager::InitButtonDict(GuideGameMode mode, int32_t group) {
    const bool in_hall = mode == GuideGameMode::main;
    buttons_.Clear();
    ForEachRow(in_hall ? Data().mainstep : Data().step, [&](const GuideStepVO& step) {
        if (!in_hall && step.group != group) return;
        ForEachRow(step.finishs, [&](const GuideFinishVO& finish) { buttons_.AddTouched(finish); });
    });
}

}  // namespace game

INSTANCE(game::GuideConfigManager)
