#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// Short notes at the top of the hall, one after the other. Each passes through, from the right to the left.
class NoticeUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    float scrollSpeed = 80;  // points a second
    Widget<SceneObject> m_bg;
    Widget<Text> m_TxtMsg;

  private:
    void DoScrolling(const std::string& text);
    void CompleteDoRoll() { m_bg.SetActive(false); }
};

}  // namespace game
