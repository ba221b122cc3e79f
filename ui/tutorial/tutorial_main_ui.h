#pragma once

#include <string>

#include "ui/tutorial/teach_overlay.h"

namespace game {

struct StepMainVO;

// Shows the steps of the hall's tutorial (TutorialMainManager), in front of all that the hall can open.
class TutorialMainUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;
    void OnHide() override;

    Widget<TeachOverlay> overlay;

  private:
    void TutorialStepStart(const StepMainVO& step);
};

}  // namespace game
