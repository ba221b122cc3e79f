#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// The badge of a noble level.
class VipBadge : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Show(int32_t lv);

    Widget<Picture> img_bg;
    Widget<Text> img_lv;
};

}  // namespace game
