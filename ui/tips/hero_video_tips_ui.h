#pragma once

#include <cstdint>
#include <deque>

#include "ui/base/basic_ui_screen.h"
#include "ui/base/light.h"
#include "ui/heroes/hero_quality_item.h"
#include "ui/heroes/skins/hero_video_preview.h"

namespace game {

// Shows a hero whom the player has just won, over the whole screen. Several heroes are shown one after the
// other.
class HeroVideoTipsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;
    static constexpr bool outlives_pages = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void ShowUI(int32_t skin_id);
    void Close();  // not before he stands there

    Widget<Picture> img_bkg;
    Widget<Glow> light;  // in the colour of the hero
    Widget<HeroVideoPreview> videoPreview;
    Widget<ColumnShade> shade;
    Widget<Text> hero_name, skin_name, colour_text;
    Widget<HeroQualityItem> hero_quality_item;
    Widget<Button> btn_close;  // all of it
    Widget<Button> close_tips_gob;

  private:
    void Enter();

    std::deque<int32_t> skins_;  // the first one is shown
};

}  // namespace game
