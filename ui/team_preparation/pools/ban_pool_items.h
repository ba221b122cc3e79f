#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/hero_face.h"
#include "ui/lists/list_adapter.h"

namespace game {

class HeroBanPoolUI;

// The stroke through a hero who is in the ban pool.
class BanStroke final : public engine::Graphic {
  protected:
    void Paint(const engine::Sheet& sheet) override;
};

// The stripe beside a row of heroes that shows their colour.
class ColourMark final : public engine::Graphic {
  public:
    void SetColor(const engine::Color& color) {
        if (std::exchange(color_, color) != color) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override { sheet.list.Box(sheet.area, color_, sheet.Size(2)); }

  private:
    engine::Color color_;
};

// A hero in the editor of ban pools. A touch bans him or lets him back; a long press tells his bonds.
class HeroBanPoolItem : public HeroFace {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnCreate() override;
    void OnShow() override;
    void OnClickAction() override;

    void SetData(int32_t hero, bool is_ban);

    Widget<SceneObject> picture_gob;  // the picture is larger than the card
    Widget<BanStroke> ban_gob;
    Widget<HeroBanPoolUI> heroBanPoolUI;

  private:
    int32_t hero_id_ = -1;
};
using HeroCancelBanPoolItem = HeroBanPoolItem;
using HeroGotoBanPoolItem = HeroBanPoolItem;
using BanCardPoolBasicGridAdapter = RowPool<HeroBanPoolItem>;
using BanPoolHeroListAdapter = RowPool<HeroBanPoolItem>;
using SetBanHeroItemListAdapter = RowPool<HeroBanPoolItem>;

// The player's heroes of one colour, and how many more of them he may ban.
struct BanColour {
    int32_t colour = 0;  // 4: special ones
    std::vector<int32_t> heroes, banned;
    int32_t left = 0;
};
class HeroScrollShowTwoArrow : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const BanColour& row);

    Widget<ColourMark> colour_image;
    Widget<Text> colour_text, ban_text, limit_text, empty_text;
    Widget<ProgressBar> limit_bar;
    engine::Template<HeroBanPoolItem> item_gob;
    Widget<Button> more_button;  // where there are more than fit

  private:
    void Draw();

    BanColour row_;
    size_t first_ = 0;
    RowPool<HeroBanPoolItem> items_;
};
struct BanColourListAdapter : ListOf<BanColour, HeroScrollShowTwoArrow> {};

// A bar that shows how the heroes who are left divide into colours.
class ColourShares final : public engine::Graphic {
  public:
    void SetCounts(const std::array<int32_t, 4>& counts) {
        if (std::exchange(counts_, counts) != counts) Repaint();
    }

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    std::array<int32_t, 4> counts_ = {};
};

}  // namespace game
