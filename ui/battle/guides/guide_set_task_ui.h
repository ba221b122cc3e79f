#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

struct GuideSetTaskVO;

// Tells what a guide asks the player to do in this battle, until he closes the panel.
class GuideSetTaskUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const GuideSetTaskVO& record);
    void Close() { task_gob.SetActive(false); }

    Widget<SceneObject> task_gob;
    Widget<Text> title_text, task_text;
    Widget<Button> close_button;
};

}  // namespace game
