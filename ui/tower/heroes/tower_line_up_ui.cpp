#include "ui/tower/heroes/tower_line_up_ui.h"

#include <algorithm>

#include "app/text/text_of.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/levels/tower_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "ui/base/page_window.h"

namespace game {

FIELDS(TowerWarHeroRightItem, Hidden(choose), face, hero_item_button, cancel_button, heroTeamUI);
FIELDS(TowerWarHeroTeamUI, colour_buttons, ban_count, warHeroGridAdapter, chosen_template,
       teamRightDownInfoUI, cancel_button, fetter_button, save_button, close_button, teamInfoPopUI,
       poolSavePopUI);

using engine::Concat;

namespace {

const HeroDataVO* DataOf(int32_t hero) {
    return HeroConfigManager::Instance().GetHeroData(hero);
}

}  // namespace

// ---- somebody of the line-up

void TowerWarHeroRightItem::OnShow() {
    TowerScreen::OnShow();
    Listen(hero_item_button, Bind<&TowerWarHeroRightItem::ChooseClick>(this));
    Listen(cancel_button, Bind<&TowerWarHeroRightItem::CancelClick>(this));
}

void TowerWarHeroRightItem::SetData(int32_t hero, bool is_current) {
    skin_id_ = hero;
    face->SetData(hero, true);
    choose.SetActive(is_current);
    cancel_button.SetActive(is_current);
}

void TowerWarHeroRightItem::ChooseClick() {
    heroTeamUI->ChooseRightHero(skin_id_);
}
void TowerWarHeroRightItem::CancelClick() {
    heroTeamUI->CancelChooseHero(skin_id_);
}

// ---- the line-up

void TowerWarHeroTeamUI::OnShow() {
    TowerScreen::OnShow();
    PageWindow::On(poolSavePopUI);
    for (size_t colour = 0; colour < colour_buttons.size(); ++colour)
        Listen(colour_buttons[colour],
               engine::Callback<void()>([this, colour] { Screen(static_cast<int32_t>(colour)); }));
    Listen(cancel_button, Bind<&TowerWarHeroTeamUI::Cancel>(this));
    Listen(save_button, Bind<&TowerWarHeroTeamUI::Save>(this));
    Listen(close_button, Bind<&TowerWarHeroTeamUI::CheckSave>(this));
    Listen(fetter_button, Bind<&TowerWarHeroTeamUI::OpenFetterUI>(this));
    if (teamRightDownInfoUI) {
        teamRightDownInfoUI->hero_touched = Bind<&TowerWarHeroTeamUI::Toggle>(this);
        teamRightDownInfoUI->is_there = [](int32_t hero) { return Climb().choosed_heroes.Has(hero); };
        teamRightDownInfoUI->skin_of = TowerSkinOf;
    }
    choose_hero_list_ = Climb().battle_array;
    cur_choose_hero_id_ = nobody;
}

void TowerWarHeroTeamUI::Open() {
    Object().SetActive(true);
    Refresh();
}

void TowerWarHeroTeamUI::Refresh() {
    std::stable_sort(choose_hero_list_.begin(), choose_hero_list_.end(), [](int32_t a, int32_t b) {
        return FieldOf(DataOf(a), &HeroDataVO::colour) > FieldOf(DataOf(b), &HeroDataVO::colour);
    });
    RefreshLeftList();
    RefreshRightList();
    teamInfoPopUI->SetData(choose_hero_list_);
}

void TowerWarHeroTeamUI::RefreshLeftList() {
    for (size_t colour = 0; colour < colour_buttons.size(); ++colour) {
        const bool is_chosen = static_cast<int32_t>(colour) == choose_color_;
        colour_buttons[colour]->SetStyle(is_chosen ? Button::Style::Chosen : Button::Style::Row);
    }
    ban_count->SetValue(Concat(GetAllPopulation(), '/', GetPopulationLimit()));
    ban_count->SetColor(GetAllPopulation() > GetPopulationLimit() ? engine::look::bad : engine::look::text);
    FillLater(warHeroGridAdapter, Bind<&TowerWarHeroTeamUI::FillLeft>(this));
}

void TowerWarHeroTeamUI::FillLeft() {
    std::vector<TowerHeroItem::Hero> rows;
    for (const int32_t id : TowerFighters()) {
        if (choose_color_ == all || FieldOf(DataOf(id), &HeroDataVO::colour) == choose_color_)
            rows.push_back({.id = id, .is_chosen = IsChoose(id)});
    }
    warHeroGridAdapter->SetData(rows, Bind<&TowerWarHeroTeamUI::Toggle>(this));
}

void TowerWarHeroTeamUI::RefreshRightList() {
    chosen_.Show(chosen_template, choose_hero_list_, [this](TowerWarHeroRightItem& item, int32_t hero) {
        item.SetData(hero, hero == cur_choose_hero_id_);
    });
    teamRightDownInfoUI->Refresh(cur_choose_hero_id_, choose_hero_list_);
}

int32_t TowerWarHeroTeamUI::GetAllPopulation() const {
    int32_t population = 0;
    for (const int32_t hero : choose_hero_list_) population += FieldOf(DataOf(hero), &HeroDataVO::population);
    return population;
}

int32_t TowerWarHeroTeamUI::GetPopulationLimit() {
    return FieldOf(TowerConfigManager::Instance().GetBattleExpVO(Climb().level), &TowerBattleExp::population);
}

void TowerWarHeroTeamUI::Screen(int32_t colour) {
    choose_color_ = choose_color_ == colour ? all : colour;
    warHeroGridAdapter->SetNormalizedPosition(1);
    RefreshLeftList();
}

bool TowerWarHeroTeamUI::IsChoose(int32_t hero) const {
    return Has(choose_hero_list_, hero);
}

void TowerWarHeroTeamUI::ChooseHero(int32_t hero) {
    choose_hero_list_.push_back(hero);
    Refresh();
}

// If the hero who leaves was shown, the one before him is shown next.
void TowerWarHeroTeamUI::CancelChooseHero(int32_t hero) {
    const auto place = std::find(choose_hero_list_.begin(), choose_hero_list_.end(), hero);
    if (place == choose_hero_list_.end()) return;
    if (hero == cur_choose_hero_id_ && choose_hero_list_.size() > 1)
        cur_choose_hero_id_ = place == choose_hero_list_.begin() ? *(place + 1) : *(place - 1);
    choose_hero_list_.erase(place);
    if (choose_hero_list_.empty()) cur_choose_hero_id_ = nobody;
    Refresh();
}

void TowerWarHeroTeamUI::Toggle(int32_t hero) {
    if (IsChoose(hero)) {
        CancelChooseHero(hero);
    } else {
        ChooseHero(hero);
    }
}

void TowerWarHeroTeamUI::ChooseRightHero(int32_t hero) {
    cur_choose_hero_id_ = hero;
    RefreshRightList();
}

void TowerWarHeroTeamUI::Cancel() {
    choose_hero_list_.clear();
    Refresh();
}

void TowerWarHeroTeamUI::Save() {
    Ask(save_button, tower::set_line_up, {.battle_array = choose_hero_list_});
}

void TowerWarHeroTeamUI::CheckSave() {
    const std::vector<int32_t>& saved = Climb().battle_array;
    const bool is_same =
        saved.size() == choose_hero_list_.size() &&
        std::all_of(saved.begin(), saved.end(), [this](int32_t hero) { return IsChoose(hero); });
    if (is_same) return Close();
    poolSavePopUI->ShowConfirm(TextOf("SYSTEM_TIPS_529"), engine::Callback<void()>([this] {
                                   Save();
                                   Close();
                               }),
                               TextOf("SYSTEM_TIPS_1"), Bind<&TowerWarHeroTeamUI::Close>(this));
}

void TowerWarHeroTeamUI::OpenFetterUI() {
    teamInfoPopUI->OpenUI();
    teamInfoPopUI->SetData(choose_hero_list_);
}

}  // namespace game
