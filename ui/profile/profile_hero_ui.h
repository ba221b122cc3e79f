#pragma once

#include <cstdint>

#include "ui/heroes/hero_quality_item.h"

namespace game {

// The hero whom a player shows, as large as the page is high.
class ProfileHeroUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // How far he has come is known only of the player's own. 0: nobody.
    void Show(int32_t skin, bool is_own);

    Widget<SceneObject> portrait_gob;
    Widget<SceneObject> text_gob;  // who it is
    Widget<Text> hero_name, colour_text, title_text;
    Widget<HeroQualityItem> quality_item;
};

}  // namespace game
