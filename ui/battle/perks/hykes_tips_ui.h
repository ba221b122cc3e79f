#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Describes a perk.
class HykesTipsUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `buff_id` is the buff that a player has of this perk, which tells his level; -1: none.
    void Open(int32_t hykes_id, int32_t buff_id = -1);
    void Close() { Object().SetActive(false); }

    Widget<Button> btn_close;
    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
    Widget<Text> level_text;  // what the perk gives on each of its levels
};

}  // namespace game
