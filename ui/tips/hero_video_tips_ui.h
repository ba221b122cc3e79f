#pragma once

#include <cstdint>
#include <deque>

#include "ui/base/basic_ui_screen.h"

namespace game {

// The entrance of a hero whom the player has just won, as large as the screen. Several come one after the
// other.
class HeroVideoTipsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void ShowUI(int32_t skin_id);
    void Close();  // not before he stands there

    Widget<Picture> img_bkg;
    Widget<SceneObject> videoPreview;
    Widget<Text> hero_name, skin_name;
    Widget<Text> close_tips_gob;
    Widget<Button> btn_close;  // all of it

  private:
    void Enter();

    std::deque<int32_t> skins_;  // the first one is shown
};

}  // namespace game
