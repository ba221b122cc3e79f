#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "ui/base/basic_ui_screen.h"

namespace game {

// One of the perks among which the light runs.
class JSKPHykesGachaItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<SceneObject> obj_chosed;  // the light
    Widget<Picture> icon;
};

// Draws a perk before the player's eyes: a light runs from one to the other, and stops at that one. What it
// will be is decided already.
class JSKPHykesGachaUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    // Shows this perk among some others, and lets the light stop at it.
    void Open(int32_t hykes_id, const std::vector<int32_t>& others);

    std::array<Widget<JSKPHykesGachaItem>, 7> jskp_hykes_gacha_items;
    Widget<SceneObject> drawn_gob;  // tells of the one that it is, once the light stands still
    Widget<Text> name_text, desc_text;

  private:
    void Close();
    void Light(int item);

    int32_t hykes_id_ = 0;
    int ends_at_ = 0;     // steps of the light
    float seconds_ = -1;  // since it runs; below 0 it doesn't
};

}  // namespace game
