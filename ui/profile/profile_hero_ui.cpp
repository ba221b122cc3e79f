#include "ui/profile/profile_hero_ui.h"

#include <string>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/skin_names.h"
#include "app/text/text_of.h"
#include "base/string_data.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"

namespace game {

FIELDS(ProfileHeroUI, portrait_gob, In(text_gob, colour_text, hero_name, quality_item, title_text));

void ProfileHeroUI::Show(int32_t skin, bool is_own) {
    const HeroConfigManager& table = HeroConfigManager::Instance();
    const HeroDataVO* hero = skin > 0 ? table.GetHeroData(skin) : nullptr;
    const SkinDataVO* look = skin > 0 ? table.GetSkinData(skin) : nullptr;
    const bool is_known = hero && look;
    portrait_gob.SetActive(is_known);
    text_gob.SetActive(is_known);
    if (!is_known) return;
    if (portrait_gob) {
        engine::PaintedPicture::On(*portrait_gob, engine::PaintedPicture::Style::Portrait)
            .SetAddress(engine::Concat("hero/", skin, "/portrait"));
    }
    hero_name->SetValue(TextOf(look->name));
    colour_text->SetValue(tolvi::StringData::Instance().GetStringOffset("HANDBOOK_COLOUR", hero->colour + 1));
    colour_text->SetColor(QualityColors::GetHeroColorByIndex(hero->colour));
    const HeroCollection& heroes = Store<HeroCollection>();
    const bool shows_growth = is_own && heroes.HasGveHero(skin);
    title_text->SetValue(shows_growth ? LevelAndSkin(heroes.GetGveHeroCardLevel(skin) + 1, *look)
                                      : SkinNameOf(*look));
    quality_item.SetActive(shows_growth);
    quality_item->SetQuality(heroes.GetHeroCardQuality(skin), hero->colour);
}

}  // namespace game
