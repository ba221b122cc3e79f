#pragma once

#include <array>
#include <cstdint>

#include "ui/base/basic_ui_screen.h"
#include "ui/heroes/hero_quality_item.h"
#include "ui/heroes/hero_traits.h"

namespace game {

// A window about a hero with the values of his highest level and all stars.
class HeroTipsUI : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void OpenMax(int32_t skin_id);
    void Close() { Object().SetActive(false); }

    Widget<Button> outside_button;  // all around it
    Widget<SceneObject> hero_preview_parent;
    Widget<Text> hero_name, skin_name;
    Widget<HeroQualityItem> qualityItem;
    std::array<Widget<Picture>, 4> hero_styles;
    Widget<Text> attack, strength, agility, ntelligence, magic;
    Widget<Text> desc_text;
    Widget<HeroTraitsAdapter> infoSkill;
    Widget<Button> btn_close;
};

}  // namespace game
