#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Tells when the next box of the battles can be opened.
class GveBoxButton : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void UpdateBoxInfo();

    Widget<Button> btn_box;
    Widget<Text> progress_text;
    Widget<SceneObject> ani_get;  // seen when the box can be opened
};

// Tells how long a box is still on offer.
class LimitTimeLuckyBoxButton : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void RefreshButton();

    Widget<Button> luckyBox;
    Widget<Text> leftTime;
};

// Tells how long a gift is still on offer.
class LimitTimeGiftButton : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(int32_t gift, int64_t end_time);  // ms

    Widget<Button> gift_button;
    Widget<Text> left_time_text;
    int32_t gift_id = 0;
};

}  // namespace game
