/*
 * Collects the touch buttons of all steps while the table is indexed, so no call is needed before
 * a level.
 */
#include "config/managers/steps/story_dialogue_config_manager.h"

namespace game {

void StoryDialogueIndex::InitData(const StoryDialogueConfigVO& table) {
    for (const auto& [id, step] : table.step) {
        buttons.AddTouched(step);
    }
}

}  // namespace game

INSTANCE(game::StoryDialogueConfigManager)
