#pragma once

#include <cstdint>
#include <string_view>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/hero_attributes.h"

namespace game {

// The hero whose attributes are shown, with his level and quality.
struct ShownAttributes {
    int32_t skin = 0;
    int32_t quality = 0;
    int32_t level = 0;      // from 0
    bool has_next = false;  // tells what the next level adds
    int32_t star = 4;       // all of them
};

class AttributeRow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<Picture> icon;
    Widget<Text> name_text, value_text, add_text;
    Widget<ProgressBar> bar;
};

// The attributes of a hero, each beside the highest value that it can reach.
//
//     attributes->Show({.skin = skin, .quality = quality, .level = level});
class AttributePanel : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Show(const ShownAttributes& hero);
    // Shows the player's own hero, as he is now.
    void ShowOwn(int32_t skin);

    engine::Template<AttributeRow> row_template;
    int32_t rows = 8;  // as many as the layout has room for

  private:
    RowPool<AttributeRow> rows_;
};

}  // namespace game
