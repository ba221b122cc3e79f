#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"
#include "ui/heroes/hero_quality_item.h"

namespace game {

// What a hero can become: as strong as on the highest level, with all stars.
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
    Widget<Text> attack, strength, agility, ntelligence, magic;
    Widget<Text> desc_text, skill_name, skill_desc;
    Widget<Button> btn_close;
};

}  // namespace game
