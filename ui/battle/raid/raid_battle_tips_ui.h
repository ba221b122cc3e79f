#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Tells in a line how a phase of a raid has ended, and for whom. The settlement says which line.
class RaidBattleTipsUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void ShowTips(int32_t type);  // 1 to 13; any other hides it
    void HideTips() { ShowTips(0); }

    Widget<SceneObject> tip_gob;
    Widget<Picture> tip_icon;
    Widget<Text> tip_title, tip_text;
};

}  // namespace game
