/*
 * Picks steps, switches, buttons and groups for the tutorials of three config tables. In the base
 * manager, type and channel choose a step list in GetStepData, and the step, button and last-id
 * methods build on that choice. Each InitButtonDict empties and refills its manager's own button
 * set, so it has to run before that set is asked. The groups of the main table are instead
 * gathered once, when its index is built.
 */
#include "config/managers/steps/tutorial_config_managers.h"

namespace game {

const StepVO* TutorialBaseConfigManager::GetStepConfigByID(int32_t id, TutorialType type,
                                                           bool is_channel) const {
    // Has to come first, because GetStepData answers null for this type.
    if (type == TutorialType::HERO_TUTORIAL) return RowAt(Data().stephero, id);
    const tolvi::Rows<StepVO>* steps = GetStepData(type, is_channel);
    return steps ? RowAt(*steps, id) : nullptr;
}

const tolvi::Rows<StepVO>* TutorialBaseConfigManager::GetStepData(TutorialType type, bool is_channel) const {
    switch (type) {
        case TutorialType::BASE:
            return &Data().stepbase;
        case TutorialType::GVE:
            return is_channel ? &Data().stepgve2 : &Data().stepgve;
        case TutorialType::PVP:
            return &Data().steppvp;
        default:
            return nullptr;
    }
}

int32_t TutorialBaseConfigManager::GetMaxStepID(TutorialType type, bool is_channel) const {
    const tolvi::Rows<StepVO>* steps = GetStepData(type, is_channel);
    // This is the id of the last row, not a search for the largest, so it relies on the order of
    // the table. No list and an empty list both give -1.
    return steps ? FieldOr(LastRow(*steps), &StepVO::id, -1) : -1;
}

bool TutorialBaseConfigManager::GetIsOpenTutorial(TutorialType type, bool is_channel) const {
    switch (type) {
        case TutorialType::MAIN:
            return Data().openmain != 0;
        case TutorialType::BASE:
            return Data().openbase != 0;
        case TutorialType::GVE:
            return (is_channel ? Data().opengve2 : Data().opengve) != 0;
        case TutorialType::PVP:
            return Data().openpvp != 0;
        default:
            // Types without a switch in this table, such as HERO_TUTORIAL, count as open.
            return true;
    }
}

void TutorialBaseConfigManager::InitButtonDict(TutorialType type, bool is_channel) {
    buttons_.Clear();
    // For a type without a list the set stays empty, so no button of the tutorial before lingers.
    if (const tolvi::Rows<StepVO>* steps = GetStepData(type, is_channel)) {
        for (const StepVO& step : *steps) {
            buttons_.AddClicked(step);
        }
    }
}

const std::vector<int32_t>* TutorialBaseConfigManager::GetButtonFunctionList(TutorialType type,
                                                                             bool is_channel) const {
    switch (type) {
        case TutorialType::BASE:
            return &Data().basebutton_state;
        case TutorialType::GVE:
            return is_channel ? &Data().gve2button_state : &Data().gvebutton_state;
        default:
            return nullptr;
    }
}

void TutorialBattleConfigManager::InitButtonDict() {
    buttons_.Clear();
    for (const auto& [id, step] : Data().step) {
        for (const TutorialFinishVO& finish : step.finishs) {
            buttons_.AddClicked(finish);
        }
    }
}

void TutorialMainIndex::InitData(const TutorialMainConfigVO& table) {
    for (const StepMainVO& step : table.step) {
        const auto type = static_cast<TutorialType>(step.steptype);
        // A group usually spans several steps, but the set holds it once. Steps of other types
        // enter neither set.
        if (type == TutorialType::MAIN) main_groups.Add(step.group);
        if (type == TutorialType::RAID) raid_groups.Add(step.group);
    }
}

const std::vector<int32_t>& TutorialMainConfigManager::GetTutorialGroup(TutorialType type) const {
    return (type == TutorialType::MAIN ? Lookup().main_groups : Lookup().raid_groups).Items();
}

void TutorialMainConfigManager::InitButtonDict() {
    // The step type isn't looked at, so the buttons of hall and raid steps share one set.
    buttons_.Clear();
    for (const StepMainVO& step : Data().step) {
        buttons_.AddClicked(step);
    }
}

}  // namespace game

INSTANCE(game::TutorialBaseConfigManager)
INSTANCE(game::TutorialBattleConfigManager)
INSTANCE(game::TutorialMainConfigManager)
