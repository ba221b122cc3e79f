#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "app/stores/belongings/hero_collection.h"
#include "base/ordered_map.h"
#include "net/messages/items_records.h"
#include "net/messages/profile_records.h"
#include "ui/heroes/souls/shown_souls_ui.h"
#include "ui/heroes/wearing/hero_accessories_ui.h"
#include "ui/heroes/wearing/hero_rune_wearing_ui.h"
#include "ui/lists/list_adapter.h"

// What a hero on somebody's shelves wears.
namespace game {

// A piece of equipment: its quality, its suit, and the level of that.
class HomeHeroEquipItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(int32_t equip_id);

    Widget<QualityFrame> colour;
    Widget<Picture> icon;
    Widget<Text> suit_txt;
};

// A place for equipment, which has a level of its own.
class HomeHeroEquipSiteItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    struct Shown {
        int32_t pos = 0;
        int32_t level = 0;
        int32_t equip_id = 0;  // 0: nothing is worn there
    };
    void SetData(const Shown& shown);

    Widget<ChosenRing> light_effect_gob;  // around the strongest
    Widget<QualityFrame> bg_box_color;    // in the colour of its level
    Widget<Picture> site_icon;
    Widget<HomeHeroEquipItem> equip_item;
    Widget<Text> site_name, part_level_text;
};

class HomeHeroEquipUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(const tolvi::OrderedMap<int32_t, S2C_GveEquip>& worn,
              const tolvi::OrderedMap<int32_t, int32_t>& levels);

    struct SiteAdapter : GridOf<HomeHeroEquipSiteItem::Shown, HomeHeroEquipSiteItem> {};
    Widget<SiteAdapter> site_items;
};

// The hero's accessories. A touch chooses the one whose effects are shown.
class HomeHeroAccessoriesUI : public HeroAccessoriesUI {
  public:
    void Open(int32_t hero, const std::vector<S2C_HeroAccessoryCommonInfo>& worn);

  protected:
    std::optional<ShownAccessory> Worn(int32_t hero, int32_t site) const override;
    bool IsOpen(int32_t) const override { return true; }
    void Press(int32_t site) override;

  private:
    std::vector<S2C_HeroAccessoryCommonInfo> worn_;
};

class HomeHeroSoulUI : public ShownSoulsUI {
  public:
    void Open(const S2C_OthersHomeHeroInfo& hero);

  protected:
    SoulRow::Shown SoulAt(int32_t soul, int32_t slot) const override;
    void ShowSoul(const SoulRow::Shown& soul) override;

  private:
    int32_t level_ = 0;  // from 1
    HeroSoulInfo souls_;
};

class HomeHeroRuneWearingUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void Open(const std::vector<S2C_HeroRuneCommonInfo>& runes);

    std::array<Widget<HeroRuneCell>, 2> runeCells;
};

using HomeHeroAccessoriesSlotItem = HeroAccessoriesSlotItem;
using HomeHeroAccessoriesBuffItem = HeroAccessoriesBuffItem;
using HomeHeroSoulItem = SoulRow;
using HomeHeroSoulInfoUI = ShownSoulUI;
using HomeHeroSoulBuffItem = SoulBuffRow;
using HomeHeroRuneCell = HeroRuneCell;
using HomeHeroRuneProperty = HeroRuneProperty;

}  // namespace game
