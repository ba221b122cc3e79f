#include "ui/settlement/settlement_hero_ui.h"

#include <algorithm>
#include <string>
#include <utility>

#include "app/text/text_of.h"
#include "battle/statistics/statistics_manager.h"
#include "ui/settlement/settlement_events.h"

namespace game {

FIELDS(SettlementWaveItem, settlementWaveUI, Hidden(choose_gob), wave_text, btn_choose);
FIELDS(SettlementWaveUI, settlementHeroUI, current_wave_text, btn_dropdown,
       Hidden(In(list_gob, btn_close_list, settlementWaveListAdapter)));
FIELDS(SettlementHeroUI, damage_sort, damage_choose, fight_sort, fight_choose, dps_sort, dps_choose,
       control_sort, control_choose, gold_sort, gold_choose, hero_list, settlementWaveUI, close_button);

namespace {

std::string WaveText(int32_t wave, std::string_view all_waves, std::string_view one_wave) {
    return wave == SettlementWaveUI::all_waves ? TextOf(all_waves) : TextOf(one_wave, {std::to_string(wave)});
}

}  // namespace

// ---- waves

void SettlementWaveItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_choose, Bind<&SettlementWaveItem::ChooseBtnClick>(this));
    Listen(EVENT_DEFINE::SETTLEMENT_WAVE_SELECT_ITEM, Bind<&SettlementWaveItem::SetChoose>(this));
}

void SettlementWaveItem::SetData(int32_t wave) {
    wave_ = wave;
    wave_text->SetValue(WaveText(wave, "SYSTEM_TIPS_20", "SYSTEM_TIPS_21"));
    SetChoose();
}

void SettlementWaveItem::SetChoose() {
    choose_gob.SetActive(settlementWaveUI->CurrentWave() == wave_);
}

void SettlementWaveItem::ChooseBtnClick() {
    settlementWaveUI->ChooseWave(wave_);
    EVENT_DEFINE::SETTLEMENT_WAVE_SELECT_ITEM.Raise();
}

void SettlementWaveUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_dropdown, Bind<&SettlementWaveUI::DropdownBtnClick>(this));
    Listen(btn_close_list, Bind<&SettlementWaveUI::CloseListBtnClick>(this));
}

void SettlementWaveUI::InitData(std::vector<int32_t> total_wave) {
    total_wave_ = std::move(total_wave);
    ChooseWave(all_waves);
}

void SettlementWaveUI::ChooseWave(int32_t wave) {
    current_wave_ = wave;
    settlementHeroUI->SetWaveData(wave);
    list_gob.SetActive(false);
    current_wave_text->SetValue(WaveText(wave, "ALL_TIPS_01", "WAVE_TIPS_01"));
}

void SettlementWaveUI::DropdownBtnClick() {
    list_gob.SetActive(true);
    FillLater(settlementWaveListAdapter, Bind<&SettlementWaveUI::UpdateWaveList>(this));
}

void SettlementWaveUI::CloseListBtnClick() {
    list_gob.SetActive(false);
}

// Lists the latest wave first, but without the one in which the battle ended.
void SettlementWaveUI::UpdateWaveList() {
    std::vector<int32_t> waves = {all_waves};
    if (!total_wave_.empty()) waves.insert(waves.end(), total_wave_.rbegin() + 1, total_wave_.rend());
    settlementWaveListAdapter->SetData(std::move(waves));
}

// ---- heroes

struct SettlementHeroUI::SortButton {
    HeroSettlementSort sort;
    Widget<Button> SettlementHeroUI::*button;
    Widget<SceneObject> SettlementHeroUI::*mark;
};
const SettlementHeroUI::SortButton SettlementHeroUI::sort_buttons[] = {
    {HeroSettlementSort::damage, &SettlementHeroUI::damage_sort, &SettlementHeroUI::damage_choose},
    {HeroSettlementSort::fight, &SettlementHeroUI::fight_sort, &SettlementHeroUI::fight_choose},
    {HeroSettlementSort::dps, &SettlementHeroUI::dps_sort, &SettlementHeroUI::dps_choose},
    {HeroSettlementSort::control, &SettlementHeroUI::control_sort, &SettlementHeroUI::control_choose},
    {HeroSettlementSort::gold, &SettlementHeroUI::gold_sort, &SettlementHeroUI::gold_choose},
};

void SettlementHeroUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&SettlementHeroUI::Close>(this));
    for (const SortButton& row : sort_buttons)
        Listen(this->*row.button, Callback<void()>([this, sort = row.sort] { Sort(sort); }));
}

void SettlementHeroUI::Open(int32_t session_id) {
    session_id_ = session_id;
    sort_ = HeroSettlementSort::damage;
    Object().SetActive(true);
    gold_sort.SetActive(HeroMeasure::CountsGold());
    const auto player = StatisticsManager::Instance().GetPlayerStaisVO(session_id);
    settlementWaveUI->InitData(player ? player->GetHeroInBattleWaveList() : std::vector<int32_t>());
}

void SettlementHeroUI::SetWaveData(int32_t wave) {
    heroes_.clear();
    const auto total = std::make_shared<HeroInBattleStaisVO>();
    if (const auto player = StatisticsManager::Instance().GetPlayerStaisVO(session_id_)) {
        const HeroStatisTable heroes = wave == SettlementWaveUI::all_waves
                                           ? player->GetHeroInBattleDict()
                                           : player->GetHeroStaisVODictByWaveIndex(wave);
        for (const auto& [id, hero] : heroes) {
            total->damage += hero->damage.Get();
            total->dps += hero->dps.Get();
            total->kill += hero->kill;
            total->control += hero->control;
            heroes_.push_back(hero);
        }
    }
    total_ = total;
    SetData();
}

void SettlementHeroUI::Sort(HeroSettlementSort sort) {
    if (std::exchange(sort_, sort) != sort) SetData();
}

void SettlementHeroUI::SetData() {
    const auto value = HeroMeasure::Of(sort_).of;
    std::stable_sort(heroes_.begin(), heroes_.end(), [value](const auto& a, const auto& b) {
        const auto first = value(*a), second = value(*b);
        return first != second ? first > second : a->damage > b->damage;
    });
    for (const SortButton& row : sort_buttons) (this->*row.mark).SetActive(row.sort == sort_);
    const auto fill = [this] {
        std::vector<SettledHero> rows;
        for (const auto& hero : heroes_) rows.push_back({hero, total_});
        hero_list->SetData(std::move(rows));
    };
    FillLater(hero_list, fill, Then::ToStart);
}

}  // namespace game
