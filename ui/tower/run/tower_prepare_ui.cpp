#include "ui/tower/run/tower_prepare_ui.h"

#include <algorithm>

#include "app/scripts/yvk_bridge_manager.h"
#include "app/text/quality_colors.h"
#include "app/text/text_of.h"
#include "config/constants/system_config_id.h"
#include "config/managers/battles/hykes_config_manager.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/heroes/hero_utils.h"
#include "config/managers/levels/fair_tower_config_manager.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"
#include "net/messages/tower.h"
#include "ui/base/ui_utils.h"
#include "ui/tower/tower_ui_events.h"

namespace game {

FIELDS(TowerHykesItem, icon, name_text, desc_text, btn_choose);
FIELDS(TowerHykesSelectUI, item_template);
FIELDS(TowerReplaceHeroUI, replace_num, towerReplaceHeroGridAdapter, empty_gob, replace_btn, close_btn);
FIELDS(TowerInitHeroUI, towerInitHeroGridAdapter, heroInfoUI, empty_gob, portrait, name_text, desc_text,
       replace_nums, replace_button, replaceHeroUI);
FIELDS(TowerPrepareUI, stage_text, stage_bar, stage_points, stage_reach_points, topUI, hykesSelectUI,
       initHeroUI, couponGetUI, couponUseUI, buttomUI, Hidden(give_up_button), start_battle_button,
       recruitHeroUI, close_button);

using engine::Concat;

// ---- the perk

void TowerHykesItem::OnShow() {
    TowerScreen::OnShow();
    Listen(btn_choose, Bind<&TowerHykesItem::ChooseHykes>(this));
}

void TowerHykesItem::SetData(int32_t perk) {
    hykes_id_ = perk;
    const HykesDataVO* row = HykesConfigManager::Instance().GetHykesDataVODyId(perk);
    icon.SetActive(row != nullptr);
    if (row) ShowSign(icon, row->icon);
    name_text->SetValue(row ? TextOf(row->name) : "");
    desc_text->SetValue(row ? TextOf(row->desc) : "");
}

void TowerHykesItem::ChooseHykes() {
    Ask(btn_choose, tower::choose_start_buff, hykes_id_);
}

void TowerHykesSelectUI::Open(const std::vector<int32_t>& perks) {
    Object().SetActive(true);
    items_.Show(item_template, perks, &TowerHykesItem::SetData);
}

// ---- exchanging heroes

TowerReplaceTimes TowerReplaceTimes::Of(int32_t colour) {
    const TowerDBManager& store = TowerDBManager::Instance();
    const TowerDifficultyInfoVO* difficulty =
        TowerConfigManager::Instance().GetTowerDifficultyVO(store.towerInfo.difficulty);
    static const std::vector<std::vector<int32_t>> none;
    const auto& limits = store.is_activity ? FairTowerConfigManager::Instance().GetReplace()
                         : difficulty      ? difficulty->replace
                                           : none;
    const auto row = static_cast<size_t>(colour);
    const int32_t* left = store.towerInfo.hero_substitution_times.Find(colour);
    return {left ? *left : 0, row < limits.size() && limits[row].size() > 1 ? limits[row][1] : 0};
}

void TowerReplaceHeroUI::OnShow() {
    TowerScreen::OnShow();
    Listen(close_btn, Bind<&TowerReplaceHeroUI::Close>(this));
    Listen(replace_btn, Bind<&TowerReplaceHeroUI::ReplaceClick>(this));
}

std::vector<int32_t> TowerReplaceHeroUI::GetHeroList() const {
    std::vector<int32_t> heroes;
    for (const int32_t id : Climb().owned_heroes.Keys()) {
        if (HeroUtils::ColourOf(id) == HeroUtils::ColourOf(current_skin_id_) &&
            TowerRecruitHeroUI::MayJoin(id))
            heroes.push_back(id);
    }
    return heroes;
}

void TowerReplaceHeroUI::Open(int32_t hero) {
    current_skin_id_ = hero;
    Object().SetActive(true);
    const TowerReplaceTimes times = TowerReplaceTimes::Of(HeroUtils::ColourOf(hero));
    replace_num->SetValue(Concat(times.left, '/', times.limit));
    const std::vector<int32_t> heroes = GetHeroList();
    ChooseHero(heroes.empty() ? -1 : heroes.front());
    FillLater(towerReplaceHeroGridAdapter, Bind<&TowerReplaceHeroUI::Fill>(this), Then::ToStart);
}

void TowerReplaceHeroUI::Fill() {
    std::vector<TowerHeroItem::Hero> rows;
    for (const int32_t id : GetHeroList()) rows.push_back({.id = id, .is_chosen = id == choose_skin_id_});
    towerReplaceHeroGridAdapter->SetData(rows, Bind<&TowerReplaceHeroUI::ChooseHero>(this));
}

void TowerReplaceHeroUI::ChooseHero(int32_t hero) {
    choose_skin_id_ = hero;
    empty_gob.SetActive(hero == -1);
    replace_btn->SetInteractable(hero != -1);
    if (towerReplaceHeroGridAdapter->IsInitialized()) Fill();
    EVENT_DEFINE::TOWER_REPLACE_CHOOSE_HERO_ITEM.Raise();
}

void TowerReplaceHeroUI::ReplaceClick() {
    Ask(replace_btn, tower::substitution,
        {.hero_id = current_skin_id_, .substitution_hero_id = choose_skin_id_});
}

// ---- the first heroes

void TowerInitHeroUI::OnShow() {
    TowerScreen::OnShow();
    replace_button->SetStyle(Button::Style::Plain);  // gold is the way on
    Listen(replace_button, Bind<&TowerInitHeroUI::ReplaceClick>(this));
    Listen(tower::substitution, Bind<&TowerInitHeroUI::ReplaceHero>(this));
}

void TowerInitHeroUI::Open() {
    Object().SetActive(true);
    replaceHeroUI.SetActive(false);
    choose_skin_id_ = -1;
    UpdateHeroList();
    SetLeftNum();
}

void TowerInitHeroUI::SetLeftNum() {
    int32_t colour = 0;
    for (const Widget<Text>& number : replace_nums) {
        const TowerReplaceTimes times = TowerReplaceTimes::Of(colour);
        number->SetValue(Concat(times.left, '/', times.limit));
        number->SetColor(QualityColors::GetHeroColorByIndex(colour++));
    }
}

void TowerInitHeroUI::UpdateHeroList() {
    const std::vector<int32_t> heroes = SortTowerHeroes(Climb().choosed_heroes.Keys());
    ChooseHero(heroes.empty() ? -1 : heroes.front());
    FillLater(towerInitHeroGridAdapter, Bind<&TowerInitHeroUI::Fill>(this), Then::ToStart);
}

void TowerInitHeroUI::Fill() {
    std::vector<TowerHeroItem::Hero> rows;
    for (const int32_t id : SortTowerHeroes(Climb().choosed_heroes.Keys()))
        rows.push_back({.id = id, .is_chosen = id == choose_skin_id_});
    towerInitHeroGridAdapter->SetData(rows, Bind<&TowerInitHeroUI::ChooseHero>(this));
}

void TowerInitHeroUI::ChooseHero(int32_t hero) {
    choose_skin_id_ = hero;
    const SkinDataVO* skin = hero != -1 ? HeroConfigManager::Instance().GetSkinData(hero) : nullptr;
    empty_gob.SetActive(!skin);
    replace_button.SetActive(skin != nullptr);
    portrait.SetActive(skin != nullptr);
    if (skin) SetAddressableRawImage(portrait, Concat("hero/", TowerSkinOf(hero), "/portrait"));
    name_text->SetValue(skin ? TextOf(skin->name) : "");
    desc_text->SetValue(skin ? TextOf(skin->desc) : "");
    heroInfoUI.SetActive(skin != nullptr);
    if (skin) heroInfoUI->Open(hero, true);
    if (towerInitHeroGridAdapter->IsInitialized()) Fill();
    EVENT_DEFINE::TOWER_RECRUIT_CHOOSE_HERO_ITEM.Raise();
}

void TowerInitHeroUI::ReplaceClick() {
    if (TowerReplaceTimes::Of(HeroUtils::ColourOf(choose_skin_id_)).left == 0)
        return UIUtils::ShowTip("TOWER_TIPS_01");
    replaceHeroUI->Open(choose_skin_id_);
}

void TowerInitHeroUI::ReplaceHero() {
    UpdateHeroList();
    SetLeftNum();
    replaceHeroUI->Close();
}

// ---- one after the other

void TowerPrepareUI::OnShow() {
    TowerScreen::OnShow();
    Listen(close_button, Bind<&TowerPrepareUI::Leave>(this));
    Listen(start_battle_button, Bind<&TowerPrepareUI::StartBattle>(this));
    Listen(tower::choose_start_buff, Bind<&TowerPrepareUI::UpdateTowerInfo>(this));
    const auto begin = [] { EVENT_DEFINE::TOWER_INIT_RECRUIT_HERO_FINISH.Raise(); };
    Listen(tower::start, begin);
    Listen(S2C_MESSAGE_TYPE::TOWER_INIT_RECRUIT, begin);
    Listen(S2C_MESSAGE_TYPE::TOWER_TEAM_INIT_RECRUIT, begin);
    Listen(EVENT_DEFINE::TOWER_RECRUIT_GIVE_UP, Bind<&TowerPrepareUI::UpdateTowerInfo>(this));
    Listen(give_up_button, Bind<&TowerPrepareUI::UpdateTowerInfo>(this));
    Listen(EVENT_DEFINE::TOWER_PREPARE_CHOOSE_RECRUIT_COUPON, Bind<&TowerPrepareUI::UseCoupon>(this));
    Listen(EVENT_DEFINE::TOWER_USE_RECRUIT_HERO, Bind<&TowerPrepareUI::ChooseRecruit>(this));
    Listen(EVENT_DEFINE::TOWER_RECRUIT_HERO, Bind<&TowerPrepareUI::NoteRecruit>(this));
}

void TowerPrepareUI::Open() {
    Object().SetActive(true);
    UpdateTowerInfo();
}

void TowerPrepareUI::UpdateTowerInfo() {
    topUI->UpdateInfo();
    buttomUI->UpdateInfo();
    couponGetUI.SetActive(false);
    couponUseUI.SetActive(false);
    recruitHeroUI.SetActive(false);
    give_up_button.SetActive(false);
    Store().recruit_heros.Clear();
    const bool has_perks = !Climb().start_buffs.empty();
    start_battle_button.SetActive(!has_perks);
    hykesSelectUI.SetActive(has_perks);
    initHeroUI.SetActive(false);
    if (has_perks) {
        hykesSelectUI->Open(Climb().start_buffs);
        stage_ = 0;
    } else if (Climb().owned_heroes.Count() > 0) {
        initHeroUI->Open();
        stage_ = 1;
    }
    SetStage(stage_);
}

void TowerPrepareUI::SetStage(int32_t stage) {
    static constexpr std::string_view names[] = {"TOWER_TIP_4", "TOWER_TIP_5", "TOWER_TIP_6"};
    constexpr auto count = static_cast<int32_t>(std::size(names));
    stage_ = stage;
    stage_bar->SetValue(static_cast<float>(stage + 1) / static_cast<float>(stage_points.size()));
    for (size_t i = 0; i < stage_points.size(); ++i) {
        stage_points[i].SetActive(stage < static_cast<int32_t>(i));
        stage_reach_points[i].SetActive(stage >= static_cast<int32_t>(i));
    }
    buttomUI->hykes_button.SetActive(stage > 0);
    const bool is_known = stage >= 0 && stage < count;
    stage_text->SetValue(is_known ? TextOf(names[stage]) : "");
}

// ---- coupons

void TowerPrepareUI::UseCoupon(int32_t coupon) {
    const TowerChooseHeroVO* row = TowerConfigManager::Instance().GetChooseHero(coupon);
    if (!row) return;
    couponGetUI->Close();
    initHeroUI->Close();
    couponUseUI->Open(coupon, row->type);
    start_battle_button.SetActive(false);
    give_up_button.SetActive(true);
    SetStage(2);
}

void TowerPrepareUI::ChooseRecruit(int32_t, int32_t hero_type) {
    if (TowerRecruitHeroUI::GetHeroList(hero_type, true).empty())
        return UIUtils::ShowTip("TOWER_HERO_TIPS_01");
    recruitHeroUI->Open(hero_type, true);
}

void TowerPrepareUI::NoteRecruit(int32_t hero_type, int32_t hero) {
    Store().recruit_heros[hero] = hero_type;
    const auto picks = static_cast<int32_t>(Store().recruit_heros.Count());
    start_battle_button.SetActive(picks >= couponUseUI->Count());
    topUI->gold_text->SetValue(Concat(TowerRecruitHeroUI::HasGold()));
}

// ---- on

void TowerPrepareUI::StartBattle() {
    Ask(start_battle_button, tower::start);
    Lock(give_up_button, tower::start);
}

void TowerPrepareUI::Leave() {
    Close();
    if (Store().is_activity) return YVKBridgeManager::Instance().OpenActivityTowerUI();
    EVENT_DEFINE::TOWER_CHALLENGE_INFO.Raise();
}

}  // namespace game
