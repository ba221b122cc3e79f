#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/quality_frame.h"
#include "ui/lists/list_adapter.h"

namespace game {

// A hero, and by how much he makes all others stronger.
class GveHeroCrownItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(int32_t skin_id);

    Widget<QualityFrame> colour;
    Widget<Picture> hero_icon;
    Widget<Text> hero_name, bonus_text;
};
struct HeroCrownListAdapter : GridOf<int32_t, GveHeroCrownItem> {};

// The heroes who make all of the player's heroes stronger, the most important first.
class GveHeroCrownUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open();
    void Close() { Object().SetActive(false); }

    Widget<HeroCrownListAdapter> heroCrownListAdapter;
    Widget<Button> btn_close;
};

// Would raise all heroes at once. Nobody opens it, as the game has no such rule.
class GveHeroOneKeyLevelUpTipUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void Close() { Object().SetActive(false); }
    static bool CheckLevelUp() { return false; }

    Widget<Text> txt_desc;
    Widget<Button> btn_level_up, btn_close;
};

}  // namespace game
