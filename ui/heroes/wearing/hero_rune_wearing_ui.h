#pragma once

#include <array>
#include <cstdint>
#include <string>

#include "ui/heroes/bonuses/hero_soul_buff_detail_ui.h"
#include "ui/heroes/detail/hero_page.h"
#include "ui/heroes/wearing/wearing_bag.h"

namespace game {

struct HeroRuneInfo;

// One effect of a rune.
class HeroRuneProperty : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetDesc(const std::string& str) { property->SetValue(str); }
    void SetClear() { SetDesc(""); }
    void SetUnknown();

    Widget<Text> property;
};

// A place for a rune: the one that a hero wears there, or the player's level that opens the place.
class HeroRuneCell : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // `idx` counts from 0. Without a rune the place tells that it's free, or what opens it.
    void SetData(const HeroRuneInfo* rune, int32_t idx, bool is_open);
    void SetEmpty(int32_t idx) { SetData(nullptr, idx, false); }
    void Mark(bool is_chosen) { choose_gob.SetActive(is_chosen); }

    Callback<void()> tapped;

    Widget<ChosenRing> choose_gob;
    Widget<QualityFrame> colour;
    Widget<Picture> icon;
    Widget<Text> level, name;
    std::array<Widget<HeroRuneProperty>, 2> tempProperty;
    Widget<SceneObject> lockedGo;  // no rune is there
    Widget<Text> limitDesc;
    Widget<Button> cell_button;
};

// The page about a hero's runes: what he wears, what else could be put in, and the sum of the effects.
class HeroRuneWearingUI : public HeroPage {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t skin) override;
    void UpdateInfo(int32_t skin) override;

    // The player's level that opens a place; `site` counts from 1.
    static int32_t LevelThatOpens(int32_t site);
    static int32_t GetMaxRuneSiteNum();

    std::array<Widget<HeroRuneCell>, 2> runeCells;
    Widget<WearingBag> bag;
    Widget<HeroSoulBuffDetailUI> soulBuffDetailUI;

  private:
    bool IsNeedRefresh() const;
    void OnRefreshPackage() { UpdateInfo(hero_); }
    void Choose(int32_t site);
    void ShowBag();
    void Wear(int32_t rune);
    int32_t WornRune(int32_t site) const;  // 0: none

    int32_t hero_ = 0;  // whichever of his forms is shown
    int32_t site_ = 1;
};

}  // namespace game
