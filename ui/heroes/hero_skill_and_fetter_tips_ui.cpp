#include "ui/heroes/hero_skill_and_fetter_tips_ui.h"

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/canvases/hall_screens.h"

namespace game {

FIELDS(HeroSkillTipsUI, icon, skill_name, skill_type_text, desc);
FIELDS(HeroFetterTipsUI, fetter_name, fetter_num_text, name_item_template, fetter_desc);
FIELDS(HeroSkillAndFetterTipsUI, outside_button, fetterTipsUI, skillTipsUI, btn_close);

void HeroSkillTipsUI::SetData(const std::string& skill_id) {
    Object().SetActive(true);
    const SkillDataVO* skill = HeroConfigManager::Instance().GetSkillDataVOByID(skill_id);
    skill_name->SetValue(TextOf(FieldOf(skill, &SkillDataVO::name)));
    // Texts of passive skills have strokes between their parts, which players don't see.
    std::string text = TextOf(FieldOf(skill, &SkillDataVO::desc));
    const int32_t type = FieldOf(skill, &SkillDataVO::skill_type);
    const bool is_passive = type != 0 && type != 2;
    if (is_passive) std::erase(text, '|');
    skill_type_text->SetValue(skill ? TextOf(is_passive ? "SYSTEM_TIPS_214" : "SYSTEM_TIPS_213") : "");
    desc->SetValue(text);
    icon.SetActive(skill != nullptr);
    if (skill) SetAddressableRawImage(icon, skill->icon, {"magic-swirl", engine::look::gold});
}

void HeroFetterTipsUI::SetData(const std::string& fetter_id) {
    Object().SetActive(true);
    const HeroCollection& own = Store<HeroCollection>();
    const Bond bond = Bond::Of(fetter_id, [&](int32_t hero) { return own.HasGveHero(hero); });
    ShowBondName(bond, fetter_name, fetter_num_text);
    fetterNameItems_.Show(name_item_template, bond.Members(), [&](FetterNameItem& item, int32_t member) {
        item.SetData(member, own.HasGveHero(member));
        item.hero_name->SetColor(QualityColors::GetHeroColorByIndex(HeroUtils::ColourOf(member)));
    });
    fetter_desc->SetValue(bond.Description([&](int32_t hero) { return own.GetHeroCardQuality(hero); }));
}

void HeroSkillAndFetterTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    for (const Widget<Button>& button : {outside_button, btn_close})
        Listen(button, Bind<&HeroSkillAndFetterTipsUI::Close>(this));
}

void HeroSkillAndFetterTipsUI::ShowFetterTips(const std::string& fetter_id) {
    Object().SetActive(true);
    skillTipsUI.SetActive(false);
    fetterTipsUI->SetData(fetter_id);
}

void HeroSkillAndFetterTipsUI::ShowSkillTips(const std::string& skill_id) {
    Object().SetActive(true);
    fetterTipsUI.SetActive(false);
    skillTipsUI->SetData(skill_id);
}

void HeroSkillAndFetterTipsUI::Close() {
    fetterTipsUI.SetActive(false);
    skillTipsUI.SetActive(false);
    Object().SetActive(false);
}

void HeroSkillAndFetterTipsUI::TellOfSkill(const std::string& skill_id) {
    HallScreens::OpenAnywhere<HeroSkillAndFetterTipsUI>(
        [skill_id](HeroSkillAndFetterTipsUI& tips) { tips.ShowSkillTips(skill_id); });
}

void HeroSkillAndFetterTipsUI::TellOfBond(const std::string& fetter_id) {
    HallScreens::OpenAnywhere<HeroSkillAndFetterTipsUI>(
        [fetter_id](HeroSkillAndFetterTipsUI& tips) { tips.ShowFetterTips(fetter_id); });
}

}  // namespace game
