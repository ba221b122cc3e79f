#include "app/tutorials/tutorial_battle_manager.h"

#include "app/tutorials/tutorial_db_manager.h"
#include "app/tutorials/tutorial_events.h"
#include "config/managers/lookup.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/core/log.h"
#include "engine/core/text.h"

namespace game {

namespace {

TutorialBattleConfigManager& LessonConfig() {
    return TutorialBattleConfigManager::Instance();
}

// "step_12" is 12.
int32_t NumberOf(std::string_view step) {
    const size_t first = step.find('_');
    if (first == std::string_view::npos) return -1;
    const std::string_view rest = step.substr(first + 1);
    int32_t number = -1;
    return engine::ParseNumber(rest.substr(0, rest.find('_')), number) ? number : -1;
}

}  // namespace

void TutorialBattleManager::Init(int32_t battle_level) {
    constexpr int32_t by_itself = 0;
    const TutorialLevelVO* level = LessonConfig().GetStepsConfigByLevel(battle_level);
    LessonPlan plan;
    if (level && level->is_save > 0) plan.type = static_cast<TutorialType>(level->is_save);
    if (level && TutorialDBManager::is_on && level->tutorial_type == by_itself) {
        LessonConfig().InitButtonDict();
        plan.is_recorded = level->is_record == 1;
        plan.has_skip = level->is_showskip != 0;
        plan.ends_battle = level->is_end == 1;
        for (const std::string& id : level->steps) {
            const TutorialStepVO* row = LessonConfig().GetStepConfigByID(id);
            if (!row) {
                engine::LogError("the tutorial of level ", battle_level, " has no step ", id);
                continue;
            }
            LessonStep& step = plan.steps.emplace_back();
            step.name = id;
            step.number = NumberOf(id);
            step.commonds = row->commonds;
            step.conditions = row->condition;
            for (const TutorialFinishVO& finish : row->finishs) {
                step.finishs.push_back(finish);
            }
            step.delay = static_cast<float>(row->delay);
        }
    }
    Prepare(std::move(plan));
    if (IsHasTutorial())
        Listen(EVENT_DEFINE::TUTORIAL_STARTRUN, engine::Callback<void()>([this] { Start(); }));
}

const ConditionVO* TutorialBattleManager::FindCondition(std::string_view id) const {
    return LessonConfig().GetConditionDataByID(id);
}

void TutorialBattleManager::Show(const std::string& command) {
    EVENT_DEFINE::TUTORIAL_UI_SHOW.Raise(command);
}
void TutorialBattleManager::TellBegin(const LessonStep& step) {
    EVENT_DEFINE::TUTORIAL_BATTLE_STEP_START.Raise(tolvi::In(*LessonConfig().GetStepConfigByID(step.name)));
}
void TutorialBattleManager::TellEnd(const LessonStep& step) {
    EVENT_DEFINE::TUTORIAL_BATTLE_STEP_FINISH.Raise(tolvi::In(*LessonConfig().GetStepConfigByID(step.name)));
}
void TutorialBattleManager::ClearUI() {
    EVENT_DEFINE::TUTORIAL_UI_CLEAR.Raise();
}

}  // namespace game
