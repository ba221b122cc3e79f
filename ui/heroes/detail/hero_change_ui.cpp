#include "ui/heroes/detail/hero_change_ui.h"

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "base/string_data.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"

namespace game {

FIELDS(HeroChangeUI, hero_preview_parent, shade_gob, In(tag_gob, colour_text), hero_name, quality_item,
       title_text);

void HeroChangeUI::SetHero(int32_t skin) {
    current_hero_id = skin;
    const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
    const SkinDataVO* look = HeroConfigManager::Instance().GetSkinData(skin);
    if (!hero || !look) return;
    using engine::PaintedPicture;
    if (hero_preview_parent)
        PaintedPicture::On(*hero_preview_parent, PaintedPicture::Style::Portrait)
            .SetAddress(engine::Concat("hero/", skin, "/portrait"));
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    hero_name->SetValue(texts.GetString(look->name));
    colour_text->SetValue(texts.GetStringOffset("HANDBOOK_COLOUR", hero->colour + 1));
    colour_text->SetColor(QualityColors::GetHeroColorByIndex(hero->colour));
    const HeroCollection& heroes = Store<HeroCollection>();
    const std::string title = texts.GetString(look->skin_name);
    const std::string level = std::to_string(heroes.GetGveHeroCardLevel(skin) + 1);
    title_text->SetValue(heroes.HasGveHero(skin) ? texts.GetString("HALL_HERO_TITLE", {level, title})
                                                 : texts.GetString("HANDBOOK_MISSING", {title}));
    quality_item->SetQuality(heroes.GetHeroCardQuality(skin), hero->colour);
}

}  // namespace game
