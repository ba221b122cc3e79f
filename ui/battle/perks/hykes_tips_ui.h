#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Tells what a perk does.
class HykesTipsUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // The buff tells the level that somebody has reached; -1: none.
    void Open(int32_t hykes_id, int32_t buff_id = -1);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
    Widget<Text> level_text;  // what it gives on each of its levels
};

}  // namespace game
