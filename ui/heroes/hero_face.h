#pragma once

#include <cstdint>
#include <optional>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"
#include "ui/heroes/hero_card.h"
#include "ui/heroes/hero_labels.h"
#include "ui/heroes/hero_quality_item.h"

namespace game {

struct HeroDataVO;

// Marks that a screen puts on a hero.
struct HeroMarks {
    bool owned = true;
    bool banned = false;
    bool chosen = false;
};

// A hero's level and stars, as they are shown.
struct ShownGrowth {
    int32_t level = -1;  // from 0; -1: not shown
    int32_t quality = 0;
    bool is_lent = false;  // the level, by other heroes
};

// A hero in lists, teams and shops: portrait, colour, name, level and stars. Rows of lists derive from it or
// hold one.
//
//     face->Show(hero_id);
//     face->Mark({.owned = heroes.HasGveHero(hero_id), .chosen = hero_id == chosen_});
class HeroFace : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Shows a hero in the skin that the player has chosen for him.
    void Show(int32_t hero);
    // Shows exactly this skin.
    void ShowSkin(int32_t skin);
    // Show and ShowSkin forget the marks, and show the growth of the player's own hero. For another player's
    // hero call SetGrowth afterwards.
    void Mark(const HeroMarks& marks);
    void SetGrowth(const ShownGrowth& growth);

    // Shows what a hero lives by, also beside faces of other kinds.
    static void ShowAttribute(const Widget<Picture>& icon, const HeroDataVO* hero);

    int32_t Skin() const { return skin_id_; }
    // Lets the class be used in a grid: GridOf<int32_t, HeroFace>.
    void SetData(int32_t skin) { ShowSkin(skin); }
    virtual void OnClickAction() {}

    // Set by the layout, or before the next call of Show.
    bool is_card = false;  // a whole figure in place of the head
    bool shows_skin_name = false;

    Widget<ChosenRing> choose_gob;
    Widget<QualityFrame> color_box;
    Widget<Picture> hero_icon;
    Widget<HeroShade> shade;
    Widget<Picture> attribute_icon, lock_icon, ban_icon;
    Widget<Text> hero_name, hero_level;
    Widget<HeroQualityItem> hero_quality_item;
    Widget<HeroSkinNameItem> skin_name_item;
    Widget<Button> hero_item_button;

  private:
    void Show(int32_t hero, int32_t skin);
    void Draw();
    void DrawGrowth(const ShownGrowth& growth);
    void UpdateData(int32_t changed);

    int32_t hero_ = 0;  // 0: a skin was asked for
    int32_t skin_id_ = -1;
    std::optional<ShownGrowth> growth_;  // of another player's
};
using HeroItem = HeroFace;
using HeroCard = HeroFace;

}  // namespace game
