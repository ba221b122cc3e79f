#pragma once

#include "ui/tutorial/teach_overlay.h"

namespace game {

// Shows the steps of a battle's tutorial (BattleLesson) over the hud.
class BattleLessonUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<TeachOverlay> overlay;

  private:
    void CommondShow(const std::string& id);
    void TutorialStepStart();

    float seconds_aside_ = 0;
};
using TutorialLevelUI = BattleLessonUI;  // of the prologue
using TutorialUI = BattleLessonUI;       // of the tutorials that are battles of their own

}  // namespace game
