#pragma once

#include "ui/base/basic_ui_screen.h"

namespace game {

// A veil that keeps the player from touching anything while something loads. Its spinner comes when that
// takes a while, and the veil lifts by itself if nobody does it.
class UILoading : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    // Shows the veil, and its spinner after so many seconds. A clear background leaves what is behind as
    // bright as it is.
    void Open(float delayDisplayTime, bool clearBgColor);
    void Close();

    Widget<Picture> img_bg;
    Widget<SceneObject> tr_loading;

  private:
    static constexpr float longest = 60;  // seconds

    float time_ = 0;
    float delay_display_time_ = 0;
};

}  // namespace game
