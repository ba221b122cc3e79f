#pragma once

#include <cstdint>
#include <string_view>

#include "config/managers/steps/step_tables.h"
#include "config/records/story_dialogue.h"

namespace game {

struct StoryDialogueIndex {
    StepButtons buttons;

    void InitData(const StoryDialogueConfigVO& table);
};

// The scenes that are played in story battles.
class StoryDialogueConfigManager
    : public StepTables<StoryDialogueConfigManager, StoryDialogueConfigVO, StoryDialogueIndex> {
  public:
    // From 0, whatever the level's id.
    const StoryDialogueLevelVO* GetStepsConfigByLevel(int32_t level) const {
        return RowAt(Data().level, level);
    }
    const StoryDialogueStepVO* GetStepConfigByID(std::string_view id) const { return Data().step.Find(id); }
    const StoryDialogueConditionVO* GetConditionDataByID(std::string_view id) const {
        return Data().condition.Find(id);
    }
    // Whether a step of any level waits for this button.
    bool IsNeedButtonCheck(std::string_view button_key) const { return Lookup().buttons.Has(button_key); }
};

}  // namespace game
