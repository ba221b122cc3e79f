#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// Short notes at the top of the hall, one after the other. Notes that are too long pass through.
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

    bool passes_ = false;
    float shown_ = 0, lasts_ = 0;  // seconds; of one that stands
};

}  // namespace game
