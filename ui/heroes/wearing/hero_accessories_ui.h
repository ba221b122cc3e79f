#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <string>

#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/hero_card.h"

namespace game {

struct ShownAccessory {
    int32_t config_id = 0;
    int32_t star = 0;
};

// A place for an accessory: the one that a hero wears there, or the level that opens the place.
class HeroAccessoriesSlotItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    static bool IsOpen(int32_t site);  // for the player's own heroes
    void SetData(int32_t site, bool is_open, const std::optional<ShownAccessory>& worn);
    void Mark(bool is_chosen) { choose_gob.SetActive(is_chosen && !lock_gob.Active()); }

    Callback<void()> tapped;  // an open one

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

// One effect of an accessory.
class HeroAccessoriesBuffItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(const std::string& desc);

    Widget<Text> buff_desc;
};

// The accessories of a hero, and the effects of the chosen one. Derived classes know whose record it is.
class HeroAccessoriesUI : public BasicUIScreen {
  public:
    static constexpr int32_t sites = 2;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t hero);
    void Close() { Object().SetActive(false); }
    void UpdateAccessories();
    void ChooseItem(int32_t site);
    int32_t GetChooseSite() const { return choose_site_; }

    // Whether one of the player's own hero's accessories is missing or can be raised.
    static bool IsShowRedDot(int32_t skin_id);
    static bool IsHeroAccessoryUpGrade(int32_t uid);
    // The accessory at this place; 0 without one.
    static int32_t WornUid(int32_t hero, int32_t site);

    std::array<Widget<HeroAccessoriesSlotItem>, sites> items;
    engine::Template<HeroAccessoriesBuffItem> buff_template;

  protected:
    virtual std::optional<ShownAccessory> Worn(int32_t hero, int32_t site) const;
    virtual bool IsOpen(int32_t site) const { return HeroAccessoriesSlotItem::IsOpen(site); }
    virtual bool CanChoose() const { return true; }
    virtual void Press(int32_t site) { ChooseItem(site); }
    int32_t Hero() const { return hero_; }

  private:
    RowPool<HeroAccessoriesBuffItem> buffs_;
    int32_t hero_ = 0;
    int32_t choose_site_ = 0;
};

}  // namespace game
