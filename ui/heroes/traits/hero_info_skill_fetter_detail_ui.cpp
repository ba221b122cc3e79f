#include "ui/heroes/traits/hero_info_skill_fetter_detail_ui.h"

#include <vector>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"

namespace game {

FIELDS(HeroInfoFetterDetailItem, btn_click, Hidden(choose_gob), icon, name_text, num_text);
FIELDS(HeroInfoSkillFetterDetailUI, item_template, skill_info, fetter_info, btn_close);
FIELDS(HeroInfoLevelSkillDetail, effectListAdapter, quality_text, quality_item, desc_text, close_btn);

void HeroInfoFetterDetailItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_click, Callback<void()>([this] { shown_.choose(shown_.is_skill, shown_.id); }));
}

void HeroInfoFetterDetailItem::SetData(const Shown& shown) {
    shown_ = shown;
    choose_gob.SetActive(shown.is_chosen);
    if (!shown.is_skill) {
        const HeroCollection& own = Store<HeroCollection>();
        const Bond bond = Bond::Of(shown.id, [&](int32_t hero) { return own.HasGveHero(hero); });
        ShowBondName(bond, name_text, num_text);
        SetAddressableRawImage(icon, FieldOf(bond.record, &FettersDataVO::icon), {"linked-rings"});
        return;
    }
    const SkillDataVO* skill = HeroConfigManager::Instance().GetSkillDataVOByID(shown.id);
    name_text->SetValue(TextOf(FieldOf(skill, &SkillDataVO::name)));
    name_text->SetColor(engine::look::text);
    num_text->SetValue("");
    SetAddressableRawImage(icon, FieldOf(skill, &SkillDataVO::icon), {"magic-swirl", engine::look::gold});
}

// ---- the window

void HeroInfoSkillFetterDetailUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&HeroInfoSkillFetterDetailUI::Close>(this));
}

void HeroInfoSkillFetterDetailUI::Open(int32_t hero_id, bool is_select_skill, const std::string& select_id) {
    hero_id_ = hero_id;
    Object().SetActive(true);
    const HeroConfigManager& config = HeroConfigManager::Instance();
    const SkinDataVO* skin = config.GetSkinData(hero_id);
    std::vector<HeroInfoFetterDetailItem::Shown> traits;
    const auto add = [&](bool is_skill, const std::string& id) {
        traits.push_back({.is_skill = is_skill,
                          .id = id,
                          .is_chosen = is_skill == is_select_skill && id == select_id,
                          .choose = Bind<&HeroInfoSkillFetterDetailUI::Choose>(this)});
    };
    for (const std::string& id :
         {FieldOf(skin, &SkinDataVO::skill_id), FieldOf(skin, &SkinDataVO::passive_skill_id)}) {
        if (!id.empty() && id != "empty") add(true, id);
    }
    for (const std::string& id : FieldOf(config.GetHeroData(hero_id), &HeroDataVO::fetters_id)) {
        if (Bond::Of(id).IsOfSeason()) add(false, id);
    }
    item_list_.Show(item_template, traits, &HeroInfoFetterDetailItem::SetData);
    skill_info.SetActive(is_select_skill);
    fetter_info.SetActive(!is_select_skill);
    if (is_select_skill) {
        skill_info->SetData(select_id);
    } else {
        fetter_info->SetData(select_id);
    }
}

// ---- a quality

void HeroInfoLevelSkillDetail::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_btn, Bind<&HeroInfoLevelSkillDetail::Close>(this));
}

void HeroInfoLevelSkillDetail::Open(int32_t hero_id, int32_t quality, int32_t reached) {
    Object().SetActive(true);
    const auto* row = RowAt(CardConfigManager::Instance().GetHeroQualityProperty(hero_id), quality);
    quality_text->SetValue(TextOf("HERO_QUALITY", {std::to_string(quality)}));
    quality_item->SetQuality(quality, HeroUtils::ColourOf(hero_id));
    desc_text->SetValue(TextOf(FieldOf(row, &GveHeroDataPropertyVO::level_up_effect_desc)));
    std::vector<QualityEffectRow::Shown> effects = QualityEffectRow::EffectsOf(hero_id, reached);
    for (QualityEffectRow::Shown& effect : effects) effect.is_chosen = effect.quality == quality;
    FillLater(effectListAdapter, [this, effects] { effectListAdapter->SetItems(effects); });
}

}  // namespace game
