#include "ui/battle/heroes/shop_skill_item.h"

#include <algorithm>
#include <array>

#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/templates/fields.h"
#include "engine/templates/picture_loader.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(ShopSkillItem, icon, skill_name, desc_text);

namespace {

constexpr int32_t passive = 1;  // a type of skills

// Keeps the parts of the text that a hero with so many stars has. They are divided by strokes, and each
// begins with more stars; where there are fewer than four parts, the first numbers of stars have none.
std::string PassiveText(const std::string& text, int32_t star) {
    constexpr std::array<int32_t, 4> passive_skill_need_level = {0, 2, 4, 999};
    const size_t parts = 1 + static_cast<size_t>(std::count(text.begin(), text.end(), '|'));
    size_t place = parts < passive_skill_need_level.size() ? 1 : 0;
    std::string shown;
    for (size_t from = 0; from <= text.size(); ++place) {
        const size_t end = std::min(text.find('|', from), text.size());
        const std::string part = text.substr(from, end - from);
        const int32_t needed = passive_skill_need_level[std::min(place, passive_skill_need_level.size() - 1)];
        from = end + 1;
        if (part == "\n") continue;  // nothing new with these stars
        shown += needed > star
                     ? QualityColors::GetColorStr(engine::look::note, QualityColors::ClearColor(part))
                     : part;
    }
    return shown;
}

}  // namespace

// Cards that hold a skill are as high as its text needs.
void ShopSkillItem::OnShow() {
    BasicUIScreen::OnShow();
    engine::Area::Of(Object())->SetFit(engine::Area::Fit::Height);
}

void ShopSkillItem::SetSkillData(const std::string& skill_id, int32_t skin_id, int32_t hero_quality,
                                 int32_t star) {
    const SkillDataVO* skill = HeroConfigManager::Instance().GetSkillDataVOByID(skill_id);
    Object().SetActive(skill != nullptr);
    if (!skill) return;
    skill_name->SetValue(TextOf(skill->name));
    const GveHeroDataPropertyVO* row =
        RowAt(CardConfigManager::Instance().GetHeroQualityProperty(skin_id), hero_quality);
    const std::string& active = FieldOf(row, &GveHeroDataPropertyVO::main_skill_desc);
    desc_text->SetValue(
        skill->skill_type == passive
            ? PassiveText(TextOf(FieldOf(row, &GveHeroDataPropertyVO::passive_skill_desc)), star)
            : TextOf(active.empty() ? skill->desc : active));  // not all tell of each quality
    ShowAsset(icon, skill->icon);
}

void TitleSkillShowItem::ListFields(engine::FieldList& list) {
    ShopSkillItem::ListFields(list);
    list.Add(NAMED_FIELDS(title_txt));
}

void TitleSkillShowItem::SetSkillData(const std::string& skill_id, int32_t skin_id, int32_t hero_quality,
                                      int32_t star) {
    constexpr engine::Color skill_color = engine::Hex(0xffff00), passive_skill_color = engine::Hex(0x00ffff);
    ShopSkillItem::SetSkillData(skill_id, skin_id, hero_quality, star);
    const SkillDataVO* skill = HeroConfigManager::Instance().GetSkillDataVOByID(skill_id);
    const bool is_passive = FieldOf(skill, &SkillDataVO::skill_type) == passive;
    title_txt->SetValue(TextOf(is_passive ? "SYSTEM_TIPS_214" : "SYSTEM_TIPS_213"));
    title_txt->SetColor(is_passive ? passive_skill_color : skill_color);
}

engine::Vec2 ShopSkillItem::NaturalSize(float width) {
    constexpr float above_text = 40;
    return {width, above_text + (desc_text ? desc_text->NaturalSize(width).y : 0)};
}

}  // namespace game
