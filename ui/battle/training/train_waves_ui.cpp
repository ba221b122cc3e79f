#include "ui/battle/training/train_waves_ui.h"

#include <algorithm>
#include <numeric>
#include <utility>

#include "app/text/number_texts.h"
#include "app/text/text_of.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "config/managers/lookup.h"
#include "engine/core/text.h"
#include "engine/templates/picture_loader.h"

namespace game {

FIELDS(TrainWaveItem, trainUI, choose_button);
FIELDS(TrainEnemyItem, enemy_icon, enemy_num, enemy_hp);
FIELDS(TrainWavesUI, wave_before_button, open_dropdown_button, wave_after_button, enemy_item,
       In(Hidden(wave_dropdown_gob), close_dropdown_button, trainWaveListAdapter));

void TrainWaveItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(choose_button, Bind<&TrainWaveItem::Choose>(this));
}

void TrainWaveItem::SetData(int32_t wave) {
    wave_index_ = wave;
    choose_button->SetLabel(trainUI->NameOf(wave));
    choose_button->SetStyle(wave == trainUI->ChooseWaveIndex() ? Button::Style::Chosen : Button::Style::Row);
}

void TrainWaveItem::Choose() {
    trainUI->WaveDropDownChanged(wave_index_);
}

void TrainEnemyItem::SetData(const WaveSVO& row, const EnemyVO* enemy) {
    const EnemyPrefabVO* look =
        enemy ? EnemyConfigManager::Instance().GetEnemyPrefabVO(enemy->prefab) : nullptr;
    ShowAsset(enemy_icon, FieldOf(look, &EnemyPrefabVO::enemy_icon));
    enemy_num->SetValue(engine::Concat("×", row.count));
    if (!enemy) return enemy_hp->SetValue("");
    const int32_t more = BattleConfigManager::Instance().GetLevelGlow(enemy->type, 1);
    enemy_hp->SetValue(NumberTexts::GetSimpleValue(enemy->hp + enemy->hp * more / 100));
}

void TrainWavesUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(wave_before_button, [this] { WaveDropDownChanged(wave_index_ - 1); });
    Listen(wave_after_button, [this] { WaveDropDownChanged(wave_index_ + 1); });
    Listen(open_dropdown_button, Bind<&TrainWavesUI::OpenWaveDropdown>(this));
    Listen(close_dropdown_button, [this] { wave_dropdown_gob.SetActive(false); });
    SetWaves(BattleConfigManager::Instance());
}

void TrainWavesUI::SetWaves(BattleSpawns waves) {
    waves_ = std::move(waves);
    wave_index_ = std::clamp(wave_index_, 0, std::max(Count() - 1, 0));
    if (wave_dropdown_gob.Active()) OpenWaveDropdown();
    ShowWave();
}

int32_t TrainWavesUI::Count() const {
    const bool is_duel = BattleUserDBManager::Instance().userDB.is_pvp();
    return std::max(waves_.GetWavesLength() - (is_duel ? 1 : 0), 0);
}

std::vector<WaveSVO> TrainWavesUI::RowsOf(int32_t wave) const {
    constexpr int32_t doors_of_one_side = 3;
    const bool is_duel = BattleUserDBManager::Instance().userDB.is_pvp();
    std::vector<WaveSVO> rows;
    for (const WaveSVO& row : waves_.GetBattleSpawnsConfigVO()) {
        const bool is_seen = !is_duel || row.door_index < doors_of_one_side;
        if (row.wave == wave + (is_duel ? 2 : 1) && is_seen) rows.push_back(row);
    }
    return rows;
}

std::string TrainWavesUI::NameOf(int32_t wave) const {
    for (const WaveSVO& row : RowsOf(wave)) {
        const EnemyVO* enemy = waves_.FindEnemy(row.enemy_id);
        if (!enemy) continue;
        if (enemy->type == EnemyType::WAVE_BOSS) return engine::Concat(wave + 1, "(BOSS)");
        if (enemy->type == EnemyType::PVP_CHARGE_BOSS_BASE) return engine::Concat(wave + 1, "(充能)");
    }
    return std::to_string(wave + 1);
}

void TrainWavesUI::WaveDropDownChanged(int32_t wave) {
    if (wave < 0 || wave >= Count()) return;
    wave_index_ = wave;
    wave_dropdown_gob.SetActive(false);
    ShowWave();
    EVENT_DEFINE::TRAIN_WAVE_SELECT_ITEM.Raise(wave);
}

void TrainWavesUI::OpenWaveDropdown() {
    wave_dropdown_gob.SetActive(true);
    std::vector<int32_t> all(static_cast<size_t>(Count()));
    std::iota(all.begin(), all.end(), 0);
    FillLater(trainWaveListAdapter, [this, all] { trainWaveListAdapter->SetItems(all); });
}

void TrainWavesUI::ShowWave() {
    open_dropdown_button->SetLabel(TextOf("WAVE_NUMBER", {std::to_string(wave_index_ + 1)}));
    wave_before_button->SetInteractable(wave_index_ > 0);
    wave_after_button->SetInteractable(wave_index_ + 1 < Count());
    enemies_.Show(enemy_item, RowsOf(wave_index_), [this](TrainEnemyItem& item, const WaveSVO& row) {
        item.SetData(row, waves_.FindEnemy(row.enemy_id));
    });
}

}  // namespace game
