#pragma once

#include <array>
#include <cstdint>

#include "engine/templates/fields.h"
#include "ui/base/quality_frame.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/hero_card.h"
#include "ui/tower/tower_screen.h"

namespace game {

// A place for an accessory: what a hero wears there, or the level that opens it.
class TowerHeroAccessoriesSlotItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t hero, int32_t site);
    void Mark(bool is_chosen) { choose_gob.SetActive(is_chosen && !lock_gob.Active()); }

    engine::Callback<void()> tapped;

    Widget<ChosenRing> choose_gob;
    Widget<QualityFrame> colour;
    Widget<Picture> icon;
    Widget<SceneObject> add_gob;  // nothing is worn there
    Widget<Text> name_text;
    std::array<Widget<Picture>, 5> stars;
    Widget<SceneObject> lock_gob;
    Widget<Text> unlock_text;
    Widget<Button> btn_click;

  private:
    void OnClick();
};

// A line of what an accessory does.
class TowerHeroAccessoriesBuffItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const std::string& desc);

    Widget<Text> buff_desc;
};

// What a hero wears besides equipment, as it counts in this climb.
class TowerHeroAccessoriesUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t hero);
    void Close() { Object().SetActive(false); }
    void UpdateAccessories();
    void ChooseItem(int32_t site);
    int32_t GetChooseSite() const { return choose_site_; }

    std::array<Widget<TowerHeroAccessoriesSlotItem>, 2> items;
    engine::Template<TowerHeroAccessoriesBuffItem> buff_template;

  private:
    RowPool<TowerHeroAccessoriesBuffItem> buffs_;
    int32_t hero_ = 0;
    int32_t choose_site_ = 0;
};

}  // namespace game
