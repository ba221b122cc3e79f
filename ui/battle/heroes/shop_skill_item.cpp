#include "ui/battle/heroes/shop_skill_item.h"

#include "base/string_data.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"

namespace game {

using tolvi::StringData;

FIELDS(ShopSkillItem, icon, skill_name, desc_text);

namespace {

std::string WithoutSeparators(std::string text) {
    std::erase(text, '|');
    return text;
}

}  // namespace

// Cards that hold one are as high as its text needs.
void ShopSkillItem::OnShow() {
    BasicUIScreen::OnShow();
    engine::Area::Of(Object())->SetFit(engine::Area::Fit::Height);
}

void ShopSkillItem::SetSkillData(const std::string& skill_id, int32_t skin_id, int32_t hero_quality) {
    constexpr int32_t passive = 1;
    const SkillDataVO* skill = HeroConfigManager::Instance().GetSkillDataVOByID(skill_id);
    Object().SetActive(skill != nullptr);
    if (!skill) return;
    const StringData& texts = StringData::Instance();
    skill_name->SetValue(texts.GetString(skill->name));
    const GveHeroDataPropertyVO* row =
        RowAt(CardConfigManager::Instance().GetHeroQualityProperty(skin_id), hero_quality);
    // Its parts, which begin at certain stars, are divided by strokes.
    desc_text->SetValue(skill->skill_type == passive ? WithoutSeparators(texts.GetString(FieldOf(
                                                           row, &GveHeroDataPropertyVO::passive_skill_desc)))
                                                     : texts.GetString(skill->desc));
    ShowAsset(icon, skill->icon);
}

engine::Vec2 ShopSkillItem::NaturalSize(float width) {
    constexpr float above_text = 40;
    return {width, above_text + (desc_text ? desc_text->NaturalSize(width).y : 0)};
}

}  // namespace game
