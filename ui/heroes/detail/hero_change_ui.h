#pragma once

#include <cstdint>

#include "ui/base/basic_ui_screen.h"
#include "ui/heroes/hero_quality_item.h"

namespace game {

// A hero himself, as large as it goes, with his name and how far he has come. In his own window his skins and
// forms are chosen here, too.
class HeroChangeUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetHero(int32_t skin);

    int32_t current_hero_id = 0;  // the form that is shown

    Widget<SceneObject> hero_preview_parent;
    Widget<SceneObject> shade_gob;  // behind the texts
    Widget<SceneObject> tag_gob;
    Widget<Text> hero_name, colour_text, title_text;
    Widget<HeroQualityItem> quality_item;
};

}  // namespace game
