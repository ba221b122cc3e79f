#include "ui/heroes/awakening/hero_awaken_ui.h"

#include <utility>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "config/managers/heroes/card_config_manager.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/templates/painted_picture.h"
#include "ui/canvases/hall_screens.h"
#include "ui/heroes/hero_events.h"
#include "ui/heroes/team_bonus.h"

namespace game {

FIELDS(HeroAwakenIconItem, awaken_icons);
FIELDS(HeroAwakeResultAttrInfo, strength_text, agility_text, ntelligence_text, attack_text, magic_text,
       skillinfo);
FIELDS(HeroAwakeAttrTipsUI, hero_preview_parent, nextInfo, awake_button, close_button);
FIELDS(HeroAwakeResultUI, hero_preview_parent, currentInfo, nextInfo, button_close);

namespace {

void Paint(const Widget<SceneObject>& place, int32_t skin) {
    using engine::PaintedPicture;
    if (place)
        PaintedPicture::On(*place, PaintedPicture::Style::Portrait)
            .SetAddress(engine::Concat("hero/", skin, "/portrait"));
}

const GveHeroDataPropertyVO* GrowthOf(int32_t skin, int32_t quality) {
    return NearestRow(CardConfigManager::Instance().GetHeroQualityProperty(skin), quality);
}

}  // namespace

void HeroAwakenIconItem::SetAwakenQuality(int32_t quality) {
    for (size_t i = 0; i < awaken_icons.size(); ++i) awaken_icons[i].SetActive(std::cmp_equal(i, quality));
}

void HeroAwakenUI::ListFields(engine::FieldList& list) {
    HeroLevelUpUI::ListFields(list);
    list.Add(NAMED_FIELDS(current_awaken_item, next_awaken_item, awaken_tips_button));
}

void HeroAwakenUI::OnShow() {
    HeroLevelUpUI::OnShow();
    Listen(awaken_tips_button, [this] {
        for (const auto& tell : {EVENT_DEFINE::HERO_AWAKE_ATTR, EVENT_DEFINE::HERO_AWAKE_RESULT})
            tell.Raise(int32_t{skin_});
    });
}

void HeroAwakenUI::UpdateInfo(int32_t skin) {
    skin_ = skin;
    HeroLevelUpUI::UpdateInfo(skin);
    quick_quality_up_button.SetActive(false);
    const int32_t quality = Store<HeroCollection>().GetHeroCardQuality(skin);
    current_awaken_item->SetAwakenQuality(quality);
    next_awaken_item.SetActive(next_gob.Active());
    next_awaken_item->SetAwakenQuality(quality + 1);
}

// ---- what he is like

namespace {

constexpr struct {
    Widget<Text> HeroAwakeResultAttrInfo::*text;
    engine::Fixed GveHeroDataPropertyVO::*growth;
} attributes[] = {{&HeroAwakeResultAttrInfo::strength_text, &GveHeroDataPropertyVO::strength},
                  {&HeroAwakeResultAttrInfo::agility_text, &GveHeroDataPropertyVO::agility},
                  {&HeroAwakeResultAttrInfo::ntelligence_text, &GveHeroDataPropertyVO::intelligence},
                  {&HeroAwakeResultAttrInfo::attack_text, &GveHeroDataPropertyVO::base_damage},
                  {&HeroAwakeResultAttrInfo::magic_text, &GveHeroDataPropertyVO::mp}};

}  // namespace

// The awakened form is shown with the quality that the hero has now.
void HeroAwakeResultAttrInfo::SetAwakeLevel(int32_t skin_id, int32_t awake_id, bool isawake) {
    const int32_t quality = Store<HeroCollection>().GetHeroCardQuality(skin_id);
    const int32_t shown = isawake ? awake_id : skin_id;
    for (const auto& [text, growth] : attributes)
        (this->*text)->SetValue(TeamBonus::Percent(FieldOf(GrowthOf(shown, quality), growth)));
    ShowSkills(shown, quality);
}

void HeroAwakeResultAttrInfo::SetDifference(int32_t skin_id, int32_t awake_id) {
    const int32_t quality = Store<HeroCollection>().GetHeroCardQuality(skin_id);
    for (const auto& [text, growth] : attributes) {
        const engine::Fixed more =
            FieldOf(GrowthOf(awake_id, quality), growth) - FieldOf(GrowthOf(skin_id, quality), growth);
        (this->*text)->SetValue(TeamBonus::Percent(more));
    }
    ShowSkills(awake_id, quality);
}

void HeroAwakeResultAttrInfo::ShowSkills(int32_t shown, int32_t quality) {
    FillLater(skillinfo, [this, shown, quality] {
        skillinfo->SetHero(shown, quality,
                           [](int32_t hero) { return Store<HeroCollection>().HasGveHero(hero); });
    });
}

// ---- before and after

void HeroAwakeAttrTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&HeroAwakeAttrTipsUI::Close>(this));
}

void HeroAwakeAttrTipsUI::Open(int32_t hero_id) {
    constexpr int32_t ready = 8;  // heroes of a higher quality can awaken
    Object().SetActive(true);
    Paint(hero_preview_parent, hero_id);
    nextInfo->SetDifference(hero_id, awakened_form);
    awake_button->SetInteractable(Store<HeroCollection>().GetHeroCardQuality(hero_id) > ready);
}

void HeroAwakeAttrTipsUI::Tell(int32_t hero_id) {
    HallScreens::Open<HeroAwakeAttrTipsUI>([hero_id](HeroAwakeAttrTipsUI& tips) { tips.Open(hero_id); });
}

void HeroAwakeResultUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(button_close, Bind<&HeroAwakeResultUI::Close>(this));
}

void HeroAwakeResultUI::Open(int32_t hero_id) {
    Object().SetActive(true);
    Paint(hero_preview_parent, hero_id);
    currentInfo->SetAwakeLevel(hero_id, awakened_form, false);
    nextInfo->SetAwakeLevel(hero_id, awakened_form, true);
}

void HeroAwakeResultUI::Tell(int32_t hero_id) {
    HallScreens::Open<HeroAwakeResultUI>([hero_id](HeroAwakeResultUI& result) { result.Open(hero_id); });
}

}  // namespace game
