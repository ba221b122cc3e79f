#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Tells for a moment of a perk that the player hasn't chosen himself.
class HykesChosedUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void Open(int32_t hykes_id);
    void Close() { Object().SetActive(false); }

    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
    Widget<Button> btn_close;

  private:
    double show_time_ = 0;  // seconds left
};
using PvpFinalRewardHykesItem = HykesChosedUI;

}  // namespace game
