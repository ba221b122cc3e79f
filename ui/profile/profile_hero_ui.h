#pragma once

#include <cstdint>

#include "ui/heroes/hero_quality_item.h"

namespace game {

// The hero whom a player shows, as high as the page.
class ProfileHeroUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // Shows a hero; 0 shows nobody. His level is only known for the player's own hero.
    void Show(int32_t skin, bool is_own);

    Widget<SceneObject> portrait_gob;
    Widget<SceneObject> text_gob;  // the hero's name and growth
    Widget<Text> hero_name, colour_text, title_text;
    Widget<HeroQualityItem> quality_item;
};

}  // namespace game
