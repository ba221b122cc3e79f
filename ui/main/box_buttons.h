#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// How soon the next box of the battles opens.
class GveBoxButton : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void UpdateBoxInfo();

    Widget<Button> btn_box;
    Widget<Text> progress_text;
    Widget<SceneObject> ani_get;  // it can be opened
};

// How long there's still a box to be had.
class LimitTimeLuckyBoxButton : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void RefreshButton();

    Widget<Button> luckyBox;
    Widget<Text> leftTime;
};

}  // namespace game
