#pragma once

#include <cstdint>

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

// A gift that can be had for a while.
class LimitTimeGiftButton : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(int32_t gift, int64_t end_time);  // ms

    Widget<Button> gift_button;
    Widget<Text> left_time_text;
    int32_t gift_id = 0;
};

}  // namespace game
