#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/bonuses/bonus_lines.h"

namespace game {

class HeroSoulBuffDetailItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetBaseData(const BonusLine& buff);
    // Shows a buff in the words of one that was drawn.
    void SetData(const BonusLine& buff);
    void SetString(const std::string& line);

    Widget<Text> desc_text, value_text;
};
using PrepareForWarPetEquipBuffItem = HeroSoulBuffDetailItem;

// A list of all that a hero gets from one source.
class HeroSoulBuffDetailUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    enum Kind { accessories = 2, souls = 3, runes = 5 };
    void SetData(int32_t hero, int32_t kind);
    void SetData(const std::vector<BonusLine>& base, const std::vector<BonusLine>& drawn,
                 const std::vector<std::string>& lines = {});
    void Clear() { SetData(std::vector<BonusLine>(), {}); }
    // Makes the panel as high as what it tells now.
    void EndBelowLines();

    engine::Template<HeroSoulBuffDetailItem> base_template, item_template;
    Widget<Text> none_text;  // nothing gives any

  private:
    RowPool<HeroSoulBuffDetailItem> base_item_list_, item_list_;
};

// A list of what a set of pets' accessories gives.
class PrepareForWarPetEquipBuffInfoUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t equip_suit_index);  // from 1
    void Close() { Object().SetActive(false); }

    Widget<HeroSoulBuffDetailUI> soulBuffDetailUI;
    Widget<Button> close_button;
};

}  // namespace game
