// For --screen: all parts of a lesson at once, over a hall that can be used.
#include "app/feature.h"
#include "config/managers/steps/tutorial_config_managers.h"
#include "engine/templates/fields.h"
#include "ui/main/main_ui.h"
#include "ui/tutorial/teach_overlay.h"

namespace game {

namespace {

class TeachingTrial final : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override {
        BasicUIScreen::OnShow();
        static constexpr OverlayRow row = {
            .tables = TeachTables::Of<TutorialMainConfigManager, TutorialMainConfigVO>(),
            .finish = [] {},
            .skip = [] {},
        };
        for (const Feature* feature : Features()) {
            for (const TrialRow& trial : feature->trials) {
                if (trial.address == "test/hall") trial.fill(*hall);
            }
        }
        overlay->Serve(row);
        overlay->CommondShow("tips_fight");
        overlay->teach_mask->Hole(
            ScreenTarget(engine::Ref(hall->ButtonNamed("mail_button")->Object())),
            {.is_ellipse = true, .lets_touches = false, .has_border = false, .light = 0.5f});
        const std::string path = hall->start_button->Object().Path();
        TaughtStep step{.name = "trial"};
        TutorialFinishVO& finish = step.finishs.emplace_back();
        finish.finish_type = "click_button";
        finish.finish_value = {path.substr(path.find('/') + 1)};
        overlay->TutorialStepStart(std::move(step));
    }

  private:
    Widget<MainUI> hall;
    Widget<TeachOverlay> overlay;
};
FIELDS(TeachingTrial, hall, overlay);

constexpr TrialRow trials[] = {
    Trial<TeachingTrial>("test/teaching"),
};

}  // namespace

namespace features {
extern const Feature tutorial_trials{.trials = trials};
}

}  // namespace game
