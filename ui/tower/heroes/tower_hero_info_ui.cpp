#include "ui/tower/heroes/tower_hero_info_ui.h"

#include <algorithm>
#include <vector>

#include "app/scripts/script_events.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/function_opening.h"
#include "app/stores/store.h"
#include "app/text/text_of.h"
#include "config/constants/game_function.h"
#include "config/managers/heroes/card_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "engine/ui/look.h"
#include "ui/heroes/hero_attributes.h"
#include "ui/tower/heroes/tower_hero_item.h"

namespace game {

FIELDS(TowerHeroAttrInfoUI, attack, attack_bar, magic, mp_bar, strength, strength_bar, agility, agility_bar,
       ntelligence, ntelligence_bar, attack_range, attack_range_bar, crit_chance, crit_bar, crit_damage,
       crit_hurt_bar, hero_styles);
FIELDS(HeroLevelSkillItem, reached_icon, level_text, desc_text);
FIELDS(TowerHeroLevelUpUI, effectListAdapter);
FIELDS(TowerHeroInfoUI, attr_button, lvup_button, skill_button, accessory_button, hero_soul_button,
       hero_soul_lock_gob, heroAttrInfoUI, heroLevelUpUI, fetter_skill_gob, accessoriesUI, heroSoulUI);
FIELDS(TowerHeroStrengthenUI, btn_accessories, btn_hero_soul, hero_soul_lock_gob, accessoriesUI, heroSoulUI);

using engine::Concat;
using engine::Fixed;

namespace {

std::string WhySoulsAreClosed() {
    return Store<FunctionOpening>().IsFunctionOpen(GameFunction::hero_souls) ? "" : "HERO_SOUL_TIPS_1";
}
bool HasSouls() {
    return !Store<FunctionOpening>().IsFunctionOff(GameFunction::hero_souls);
}

template <class Page>
Widget<SceneObject> PageOf(const Widget<Page>& page) {
    return page ? &page->Object() : nullptr;
}

}  // namespace

// ---- strength

void TowerHeroAttrInfoUI::Open(int32_t hero) {
    Object().SetActive(true);
    UpdateInfo(hero);
}

void TowerHeroAttrInfoUI::UpdateInfo(int32_t hero) {
    const TowerOwnedHeroInfo owned = Climb().GetOwnedHeroInfo(hero);
    const int32_t skin = TowerSkinOf(hero);
    const HeroAttributes now = HeroAttributes::Of(skin, owned.quality, owned.level, owned.star);
    const HeroAttributes most = HeroAttributes::Highest(skin, owned.star);
    const auto show = [](const Widget<Text>& text, const Widget<ProgressBar>& bar, const Fixed& value,
                         const Fixed& highest, bool is_share = false) {
        text->SetValue(is_share ? Concat(HeroAttributes::Percent(value), '%') : Concat(value.ToLong()));
        bar->SetValue(highest > 0 ? (value / highest).ToFloat() : 0);
    };
    show(attack, attack_bar, now.attack, most.attack);
    show(magic, mp_bar, now.energy, most.energy);
    show(strength, strength_bar, now.strength, most.strength);
    show(agility, agility_bar, now.agility, most.agility);
    show(ntelligence, ntelligence_bar, now.intelligence, most.intelligence);
    show(crit_chance, crit_bar, now.critical_rate, most.critical_rate, true);
    show(crit_damage, crit_hurt_bar, now.critical_damage, most.critical_damage, true);

    attack_range->SetValue(Concat(HeroAttributes::RangeOf(skin).ToLong()));
    attack_range_bar->SetValue(1);

    ShowHeroStyles(hero_styles, skin);
}

// ---- what qualities bring

void HeroLevelSkillItem::SetData(const Effect& effect) {
    reached_icon->SetTint(effect.is_reached ? engine::look::good : engine::look::line);
    level_text->SetValue(Concat('+', effect.quality));
    desc_text->SetValue(TextOf(effect.desc));
    desc_text->SetColor(effect.is_reached ? engine::look::text : engine::look::note);
}

void TowerHeroLevelUpUI::Open(int32_t hero) {
    Object().SetActive(true);
    UpdataLvUpEffect(hero);
}

void TowerHeroLevelUpUI::UpdataLvUpEffect(int32_t hero) {
    const int32_t quality = Climb().GetOwnedHeroInfo(hero).quality;
    std::vector<HeroLevelSkillItem::Effect> effects;
    for (const GveHeroDataPropertyVO& row : CardConfigManager::Instance().GetHeroQualityProperty(hero)) {
        if (row.level_up_effect_desc.empty() || row.level_up_effect_desc == "empty") continue;
        effects.push_back({row.level_up_effect_desc, row.level, quality >= row.level});
    }
    FillLater(
        effectListAdapter, [this, effects] { effectListAdapter->SetData(effects); }, Then::ToStart);
}

// ---- all of it

void TowerHeroInfoUI::OnShow() {
    TowerScreen::OnShow();
    const auto tabs = TabPages::On(this);
    tabs->chosen = Bind<&TowerHeroInfoUI::OpenPage>(this);
    tabs->SetTabs({{.button = attr_button, .page = PageOf(heroAttrInfoUI)},
                   {.button = lvup_button, .page = PageOf(heroLevelUpUI)},
                   {.button = skill_button, .page = PageOf(fetter_skill_gob)},
                   {.button = accessory_button, .page = PageOf(accessoriesUI)},
                   {.button = hero_soul_button,
                    .page = PageOf(heroSoulUI),
                    .lock = engine::Callback<std::string()>(&WhySoulsAreClosed),
                    .lock_mark = hero_soul_lock_gob}});
}

void TowerHeroInfoUI::OnHide() {
    TowerScreen::OnHide();
    CloseScriptPages();
}

void TowerHeroInfoUI::Open(int32_t hero, bool is_init) {
    hero_id_ = hero;
    is_init_ = is_init;
    Object().SetActive(true);
    accessory_button.SetActive(!Store().is_activity);
    hero_soul_button.SetActive(!Store().is_activity && HasSouls());
    SetPage(TabPages::none);
    SetPage(attributes);
}

void TowerHeroInfoUI::OpenPage(int page) {
    if (page != accessories) CloseScriptPages();
    switch (page) {
        case attributes:
            return heroAttrInfoUI->Open(hero_id_);
        case quality:
            return heroLevelUpUI->Open(hero_id_);
        case skills:
            return FillLater(fetter_skill_gob, Bind<&TowerHeroInfoUI::FillSkills>(this), Then::ToStart);
        case accessories:
            return OpenAccessories();
        case souls:
            return heroSoulUI->Open(hero_id_);
        default:
            return;
    }
}

void TowerHeroInfoUI::FillSkills() {
    const TowerOwnedHeroInfo owned = Climb().GetOwnedHeroInfo(hero_id_);
    fetter_skill_gob->SetHero(TowerSkinOf(hero_id_), owned.quality,
                              [](int32_t hero) { return Climb().choosed_heroes.Has(hero); });
}

// The page for accessories belongs to the scripts, unless the server has switched it off.
void TowerHeroInfoUI::OpenAccessories() {
    if (game::Store<FunctionOpening>().IsFunctionOff(GameFunction::solar_terms))
        return accessoriesUI->Open(hero_id_);
    accessoriesUI->Close();
    EVENT_DEFINE::YVK_OPEN_UI.Raise(is_init_ ? first_heroes_page : recruits_page, hero_id_);
}

void TowerHeroInfoUI::CloseScriptPages() {
    for (const int32_t page : {first_heroes_page, recruits_page}) EVENT_DEFINE::YVK_CLOSE_UI.Raise(page);
}

// ---- a part of it

void TowerHeroStrengthenUI::OnShow() {
    TowerScreen::OnShow();
    const auto tabs = TabPages::On(this);
    tabs->chosen = Bind<&TowerHeroStrengthenUI::OpenPage>(this);
    tabs->SetTabs({{.button = btn_accessories, .page = PageOf(accessoriesUI)},
                   {.button = btn_hero_soul,
                    .page = PageOf(heroSoulUI),
                    .lock = engine::Callback<std::string()>(&WhySoulsAreClosed),
                    .lock_mark = hero_soul_lock_gob}});
}

void TowerHeroStrengthenUI::Open(int32_t skin) {
    hero_config_id_ = HeroUtils::GetHeroConfigId(skin);
    Object().SetActive(true);
    btn_hero_soul.SetActive(HasSouls());
    SetPage(TabPages::none);
    SetPage(0);
}

void TowerHeroStrengthenUI::OpenPage(int page) {
    if (page == 0) return accessoriesUI->Open(hero_config_id_);
    heroSoulUI->Open(hero_config_id_);
}

}  // namespace game
