#include "ui/heroes/growth/hero_info_attr.h"

#include <algorithm>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/belongings/hero_step.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "base/string_data.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/traits/hero_info_skill_fetter_detail_ui.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

FIELDS(HeroBreakMark, passed_gob, next_gob, level_text);
FIELDS(HeroInfoAttr, hero_level, lv_limit, lvup_exp_text, exp_bar, break_template, infoAttr, btn_attr_tip,
       infoSkill, growthCost);

void HeroInfoAttr::OnShow() {
    HeroPage::OnShow();
    Listen(btn_attr_tip, [] { HelpTipUI::ShowHelpTip("HERO_ATTRIBUTES_HELP"); });
    if (growthCost) growthCost->growthButton->raised = Bind<&HeroInfoAttr::StartFilling>(this);
}

void HeroInfoAttr::UpdateInfo(int32_t skin) {
    skin_id_ = skin;
    const HeroCollection& heroes = Store<HeroCollection>();
    const CardConfigManager& config = CardConfigManager::Instance();
    const tolvi::StringData& texts = tolvi::StringData::Instance();
    const int32_t colour = FieldOf(HeroConfigManager::Instance().GetHeroData(skin), &HeroDataVO::colour);
    const int32_t level = heroes.GetGveHeroCardLevel(skin);
    const int32_t limit = config.GetHeroLvLimit(colour, heroes.GetHeroCardQuality(skin));
    const HeroStep step = HeroStep::ToLevel(skin);
    hero_level->SetValue(std::to_string(level + 1));
    lv_limit->SetValue(texts.GetString("HERO_OF_LEVELS", {std::to_string(limit + 1)}));
    switch (step.to) {
        case HeroStep::To::Nothing:
            lvup_exp_text->SetValue(heroes.HasGveHero(skin) ? texts.GetString("SYSTEM_TIPS_24") : "");
            break;
        case HeroStep::To::Break:
            lvup_exp_text->SetValue(texts.GetString("HERO_AT_BREAK"));
            break;
        default:
            lvup_exp_text->SetValue(engine::Concat(GameUtils::GetFullValue(heroes.GetHeroExpPool()), " / ",
                                                   GameUtils::GetFullValue(step.experience)));
    }
    if (filled_ >= 1) exp_bar->SetValue(Experience());
    ShowWay(colour, level);
    infoAttr->ShowOwn(skin);
    FillLater(infoSkill, [this, skin] {
        const HeroCollection& owned = Store<HeroCollection>();
        infoSkill->SetHero(
            skin, owned.GetHeroCardQuality(skin), [&](int32_t member) { return owned.HasGveHero(member); },
            [skin](bool is_skill, const std::string& id) {
                HallScreens::Open<HeroInfoSkillFetterDetailUI>(
                    [=](HeroInfoSkillFetterDetailUI& detail) { detail.Open(skin, is_skill, id); });
            });
    });
    growthCost.SetActive(heroes.HasGveHero(skin));
    growthCost->Show(step, HeroStep::ToBreak(skin));
}

// How much of the next level is in the pool.
float HeroInfoAttr::Experience() const {
    const HeroStep step = HeroStep::ToLevel(skin_id_);
    if (step.to != HeroStep::To::Level || step.experience == 0) return 1;
    const auto pool = static_cast<float>(Store<HeroCollection>().GetHeroExpPool());
    return std::min(pool / static_cast<float>(step.experience), 1.F);
}

void HeroInfoAttr::ShowWay(int32_t colour, int32_t level) {
    const CardConfigManager& config = CardConfigManager::Instance();
    std::vector<int32_t> breaks;
    const int32_t highest = config.GetHeroLvLimit(colour, config.GetHeroQualityLimit(colour));
    for (int32_t at = 0; at < highest; ++at) {
        if (FieldOf(config.GetHeroLevelUpVO(colour, at), &HeroLevelUpVO::is_break) == 1) breaks.push_back(at);
    }
    const auto next = std::ranges::lower_bound(breaks, level) - breaks.begin();
    breaks_.Show(break_template, breaks, [&](HeroBreakMark& mark, int32_t at, int index) {
        mark.passed_gob.SetActive(index < next);
        mark.next_gob.SetActive(index == next);
        mark.level_text->SetValue(std::to_string(at + 1));
    });
}

// After a new level it runs from empty to where it belongs.
void HeroInfoAttr::OnStep() {
    constexpr float seconds = 0.3F;
    if (filled_ >= 1) return;
    filled_ = std::min(filled_ + static_cast<float>(engine::Runtime::Current().Clock().delta) / seconds, 1.F);
    exp_bar->SetValue(filled_ * Experience());
}

}  // namespace game
