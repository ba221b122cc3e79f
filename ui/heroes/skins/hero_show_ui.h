#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"

namespace game {

// Shows only a hero: filling the screen, or as a whole.
class HeroShowUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open(int32_t skin);
    void Close() { Object().SetActive(false); }

    Widget<SceneObject> small_gob, big_gob;  // the same painting in two sizes
    Widget<Text> hero_name;
    Widget<Button> show_big_hero_button, show_small_hero_button;
    Widget<Button> hide_hero_button;

  private:
    void ShowBig() { SetBig(true); }
    void ShowSmall() { SetBig(false); }
    void SetBig(bool is_big);
};

}  // namespace game
