#pragma once

#include <array>
#include <cstdint>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"
#include "ui/battle/equipment/equipment_advice.h"

namespace game {

// One of a hero's places for items, small.
class GveHeroModelEquipItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // Shows an item; null is an empty place.
    void SetData(const Equipment& item, bool is_replaced);

    Widget<QualityFrame> color_icon;
    Widget<Picture> icon, replaced_icon;
};

// Above the hero over whom the player holds an item: what he wears, and what would change.
class GveHeroModelEquipUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;

    // Shows the hero of the advice; hides when it has none.
    void Show(const EquipmentAdvice& advice, const Equipment& item = nullptr);
    int32_t HeroSmid() const { return hero_smid_; }

    Widget<Text> advice_text;
    std::array<Widget<GveHeroModelEquipItem>, 6> big_equips;

  private:
    int32_t hero_smid_ = -1;
};

}  // namespace game
