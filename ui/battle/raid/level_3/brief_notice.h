#pragma once

#include <cstdint>
#include <string>

#include "ui/base/basic_ui_screen.h"

namespace game {

// A few words over the field about what has just happened. Closes by itself, or with a touch.
class BriefNotice : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open(const std::string& text, const std::string& icon);
    void Close() { Object().SetActive(false); }

    Widget<Button> close_button;
    Widget<Picture> notice_icon;
    Widget<Text> num_text;

  private:
    int32_t close_time_index_ = -1;  // frame
};

}  // namespace game
