#include "ui/tutorial/tutorial_main_ui.h"

#include "app/tutorials/tutorial_events.h"
#include "app/tutorials/tutorial_main_manager.h"
#include "config/managers/lookup.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(TutorialMainUI, overlay);

namespace {

constexpr TeachTables Tables() {
    auto tables = TeachTables::Of<TutorialMainConfigManager, TutorialMainConfigVO>();
    // The hall's table has no notices of its own, so they come from the common one.
    tables.notic = [](std::string_view id) {
        return TutorialBaseConfigManager::Instance().GetNoticDataByID(id);
    };
    return tables;
}
constexpr OverlayRow row = {
    .tables = Tables(),
    .finish = [] { TutorialMainManager::Instance().FinishCurretTutorial(); },
    .skip = [] { TutorialMainManager::Instance().SkipTutorial(); },
};

}  // namespace

void TutorialMainUI::OnShow() {
    BasicUIScreen::OnShow();
    // In front of all screens, but behind windows that need an answer.
    Object().GetOrAdd<engine::StaysInFront>().order = -1;
    overlay->Serve(row);
    using namespace EVENT_DEFINE;
    Listen(TUTORIAL_TEACH_UI_SHOW,
           Callback<void(std::string)>([this](const std::string& id) { overlay->CommondShow(id); }));
    Listen(TUTORIAL_TEACH_UI_DO, Callback<void(TeachUIDoType)>([this](TeachUIDoType what) {
               if (what == TeachUIDoType::Clear_UI || what == TeachUIDoType::Hide) overlay->ClearUI();
           }));
    Listen(TUTORIAL_STEP_START_MAIN, Callback<void(tolvi::In<StepMainVO>)>(
                                         [this](tolvi::In<StepMainVO> step) { TutorialStepStart(*step); }));
}

void TutorialMainUI::OnStep() {
    BasicUIScreen::OnStep();
    TutorialMainManager::Instance().Update(static_cast<float>(engine::Runtime::Current().Clock().delta));
}

void TutorialMainUI::OnHide() {
    TutorialMainManager::Instance().LeaveHall();
    BasicUIScreen::OnHide();
}

void TutorialMainUI::TutorialStepStart(const StepMainVO& step) {
    TaughtStep taught{.name = engine::Concat("hall ", step.id)};
    TutorialFinishVO& finish = taught.finishs.emplace_back();
    finish.finish_type = step.finish_type;
    finish.finish_value = step.finish_value;
    overlay->TutorialStepStart(std::move(taught));
}

}  // namespace game
