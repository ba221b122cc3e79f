/*
 * Refills the set of awaited buttons from the touch finishes of one step table; the mode picks the
 * table, and the group narrows it only in battles.
 */
#include "config/managers/steps/guide_config_manager.h"

namespace game {

void GuideConfigManager::InitButtonDict(GuideGameMode mode, int32_t group) {
    const bool in_hall = mode == GuideGameMode::main;
    buttons_.Clear();
    for (const GuideStepVO& step : in_hall ? Data().mainstep : Data().step) {
        if (!in_hall && step.group != group) continue;
        for (const GuideFinishVO& finish : step.finishs) {
            buttons_.AddTouched(finish);
        }
    }
}

}  // namespace game

INSTANCE(game::GuideConfigManager)
