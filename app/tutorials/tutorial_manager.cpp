#include "app/tutorials/tutorial_manager.h"

#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_gates.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "config/constants/battle_define.h"
#include "config/managers/lookup.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/core/text.h"

namespace game {

namespace {

TutorialBaseConfigManager& BaseConfig() {
    return TutorialBaseConfigManager::Instance();
}

}  // namespace

void TutorialManager::Init(TutorialType type, bool is_channel) {
    const tolvi::Rows<StepVO>* of_channel = is_channel ? BaseConfig().GetStepData(type, true) : nullptr;
    type_ = type;
    is_channel_ = of_channel && of_channel->Count() > 0;
    LessonPlan plan{.steps = {}, .type = type, .is_recorded = true, .ends_battle = true};
    const tolvi::Rows<StepVO>* rows =
        TutorialDBManager::is_on ? BaseConfig().GetStepData(type, is_channel_) : nullptr;
    if (rows) {
        BaseConfig().InitButtonDict(type, is_channel_);
        for (const StepVO& row : *rows) {
            LessonStep& step = plan.steps.emplace_back();
            step.name = std::to_string(row.id);
            step.number = row.id;
            step.commonds = row.commonds;
            step.finishs.emplace_back();
            step.finishs[0].finish_type = row.finish_type;
            step.finishs[0].finish_value = row.finish_value;
            step.delay = row.delay * BATTLE_DEFINE::FRAME_RATE;
            step.return_step = row.return_step;
        }
    }
    Prepare(std::move(plan));
    if (!IsHasTutorial()) return;
    Listen(EVENT_DEFINE::TUTORIAL_STARTRUN, engine::Callback<void()>([this] {
               // Until a step gives it to him.
               TutorialGates::Instance().SetControl(false);
               BattleTutorialManager::Instance().isCanRefreshShop = false;
               Start();
           }));
}

const StepVO* TutorialManager::RowOf(const LessonStep& step) const {
    return BaseConfig().GetStepConfigByID(step.number, type_, is_channel_);
}

const ConditionVO* TutorialManager::FindCondition(std::string_view id) const {
    return BaseConfig().GetConditionTypeByID(id);
}

void TutorialManager::Show(const std::string& command) {
    EVENT_DEFINE::TUTORIAL_TEACH_UI_SHOW.Raise(command);
}
void TutorialManager::TellBegin(const LessonStep& step) {
    EVENT_DEFINE::TUTORIAL_STEP_START.Raise(tolvi::In(*RowOf(step)));
}
// With some steps a group is over.
void TutorialManager::TellEnd(const LessonStep& step) {
    const StepVO& row = *RowOf(step);
    if (row.record >= 0) {
        TutorialDBManager::Instance().SetTutorialFinishValue(type_, row.group);
        TutorialDBManager::Instance().SendUpdateTutorial();
    }
    EVENT_DEFINE::TUTORIAL_STEP_FINISH.Raise(tolvi::In(row));
}
void TutorialManager::ClearUI() {
    EVENT_DEFINE::TUTORIAL_TEACH_UI_DO.Raise(TeachUIDoType::Clear_UI);
}

}  // namespace game
