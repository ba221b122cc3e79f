#include "ui/heroes/skill_row.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/heroes/hero_skill_and_fetter_tips_ui.h"

namespace game {

FIELDS(SkillRow, btn_click, icon, name_text, desc_text);

void SkillRow::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_click, Bind<&SkillRow::Tell>(this));
}

void SkillRow::Tell() {
    if (const Callback<void()> tell = shown_.tell) return tell();
    HeroSkillAndFetterTipsUI::TellOfSkill(shown_.id);
}

void SkillRow::SetData(const ShownSkill& shown) {
    shown_ = shown;
    enum Type { active = 0, half_automatic = 2 };  // all others are passive
    const SkillDataVO* skill = HeroConfigManager::Instance().GetSkillDataVOByID(shown.id);
    const auto& qualities = CardConfigManager::Instance().GetHeroQualityProperty(shown.hero);
    const GveHeroDataPropertyVO* quality = RowAt(qualities, shown.quality);
    const int32_t type = FieldOf(skill, &SkillDataVO::skill_type);
    const std::string& key = type == active || type == half_automatic
                                 ? FieldOf(quality, &GveHeroDataPropertyVO::main_skill_desc)
                                 : FieldOf(quality, &GveHeroDataPropertyVO::passive_skill_desc);
    // Not all skills have a text for each quality.
    std::string desc = TextOf(key.empty() ? FieldOf(skill, &SkillDataVO::desc) : key);
    std::erase(desc, '|');
    icon.SetActive(skill != nullptr);
    if (skill) SetAddressableRawImage(icon, skill->icon, {"magic-swirl", engine::look::gold});
    name_text->SetValue(TextOf(FieldOf(skill, &SkillDataVO::name)));
    desc_text->SetValue(desc);
    if (desc_text) MakeRoomForText();
}

// A row is as high as its text needs, and never lower than usual.
void SkillRow::MakeRoomForText() const {
    constexpr float above = 31, usual = 42, below = 3;
    engine::Area& text = *engine::Area::Of(desc_text->Object());
    const float height = std::max(usual, desc_text->NaturalSize(text.Size().x).y);
    text.SetSize({text.Size().x, height});
    text.SetPosition({text.Position().x, -above - height / 2});
    engine::Area& row = *engine::Area::Of(Object());
    row.SetSize({row.Size().x, above + height + below});
}

}  // namespace game
