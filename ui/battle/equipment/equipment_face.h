#pragma once

#include <utility>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"
#include "ui/battle/equipment/equipment_look.h"
#include "ui/heroes/hero_card.h"

namespace game {

// Paints the level of an item, as stars; a crown for one that is for a single hero.
void PaintLevel(engine::PaintList& list, const engine::Rect& area, int32_t level, const engine::Color& color);

class EquipmentStars final : public engine::Graphic {
  public:
    void SetLevel(int32_t level) {
        if (std::exchange(level_, level) != level) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    int32_t level_ = 0;
};

// How many of a hero's points a smelted item takes, as anvils below each other.
class SmeltPointItem final : public engine::Graphic {
  public:
    void SetPoint(int32_t count) {
        if (std::exchange(count_, count) != count) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    int32_t count_ = 0;
};

// What a panel has to tell of an item, besides what it is.
struct EquipmentMarks {
    bool chosen = false;
    bool locked = false;
    bool recommended = false;  // for the hero that is looked at
    bool raises = false;       // makes somebody stronger
    bool faded = false;        // nothing can be done with it here
};

// An item of a battle in its square, wherever one is shown. Rows of lists derive from it or hold one.
//
//     face->Show(EquipmentLook::Of(*item));
//     face->Mark({.chosen = item->smid == chosen_});
class EquipmentFace : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Shows an item and forgets the marks. An unknown item leaves the square empty.
    void Show(const EquipmentLook& look);
    void Clear() { Show({}); }
    void Mark(const EquipmentMarks& marks);

    Callback<void()> tapped;

    Widget<ChosenRing> choose_gob;
    Widget<QualityFrame> color_icon;
    Widget<Picture> icon;
    Widget<EquipmentStars> level_stars;
    Widget<SmeltPointItem> point_gobs;
    Widget<Text> equip_name, equip_value;  // the value for alchemy
    Widget<Picture> lock_gob, recommend_gob, raise_gob;
    Widget<Button> item_button;

  private:
    void Tap() {
        if (const Callback<void()> then = tapped) then();
    }
};
using GveRecommondBattleArraysEquipItem = EquipmentFace;

}  // namespace game
