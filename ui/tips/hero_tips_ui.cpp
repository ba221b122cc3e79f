#include "ui/tips/hero_tips_ui.h"

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/reward_look.h"
#include "app/text/skin_names.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "ui/heroes/hero_attributes.h"

namespace game {

FIELDS(HeroTipsUI, outside_button, hero_preview_parent, hero_name, skin_name, qualityItem, hero_styles,
       attack, strength, agility, ntelligence, magic, desc_text, infoSkill, btn_close);

void HeroTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&HeroTipsUI::Close>(this));
    Listen(outside_button, Bind<&HeroTipsUI::Close>(this));
}

void HeroTipsUI::OpenMax(int32_t skin_id) {
    const HeroConfigManager& heroes = HeroConfigManager::Instance();
    const HeroDataVO* hero = heroes.GetHeroData(skin_id);
    const SkinDataVO* skin = heroes.GetSkinData(skin_id);
    if (!hero || !skin) return;
    Object().SetActive(true);

    hero_name->SetValue(RewardLook::GetName(ItemAnyInfo::OfItem(skin_id, 1)));
    skin_name->SetValue(SkinNameOf(*skin));
    desc_text->SetValue(TextOf(skin->desc));
    if (hero_preview_parent) {
        using engine::PaintedPicture;
        PaintedPicture::On(*hero_preview_parent, PaintedPicture::Style::Portrait)
            .SetAddress(engine::Concat("hero/", skin_id, "/portrait"));
    }

    constexpr int32_t star = 4;
    const int32_t quality = CardConfigManager::Instance().GetHeroQualityLimit(hero->colour);
    qualityItem->SetQuality(quality, hero->colour);
    ShowHeroStyles(hero_styles, skin_id);
    const auto fill = [this, skin_id, quality] {
        infoSkill->SetHero(skin_id, quality, [](int32_t member) {
            return Store<HeroCollection>().gve_card_package.Has(HeroUtils::GetHeroConfigId(member));
        });
    };
    FillLater(infoSkill, fill, Then::ToStart);
    const HeroAttributes attributes = HeroAttributes::Highest(skin_id, star);
    const auto show = [](const Widget<Text>& text, const engine::Fixed& value) {
        text->SetValue(GameUtils::GetFullValue(value.ToLong()));
    };
    show(strength, attributes.strength);
    show(agility, attributes.agility);
    show(ntelligence, attributes.intelligence);
    show(attack, attributes.attack);
    show(magic, attributes.energy);
}

}  // namespace game
