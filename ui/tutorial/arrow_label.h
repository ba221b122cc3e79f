#pragma once

#include "config/records/tutorial.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/screen_target.h"

namespace game {

// A line of text beside something, with an arrow that points at it. It's never in the way of a touch.
class ArrowLabel : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    // Whether it knows the word for the side on which it's to lie, such as "uilabel_left_mid".
    static bool Knows(std::string_view type);
    void Show(const ShowArrowVO& arrow, ScreenTarget target);

    Widget<Text> arrow_text;
    Widget<Picture> arrow_tip;  // points down in the layout
};
using TeachArrowShow = ArrowLabel;

}  // namespace game
