#include "config/managers/steps/story_dialogue_config_manager.h"

namespace game {

void StoryDialogueIndex::Build(const StoryDialogueConfigVO& table) {
    ForEachRow(table.step, [&](const StoryDialogueStepVO& step) { buttons.AddTouched(step); });
}

}  // namespace game

INSTANCE(game::StoryDialogueConfigManager)
