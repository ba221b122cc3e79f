#pragma once

#include <cstdint>
#include <vector>

#include "base/event.h"
#include "battle/loop/battle_spawns.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"
#include "ui/lists/list_adapter.h"

namespace game {

namespace EVENT_DEFINE {

// Another wave is chosen; the first one is 0.
EVENT(TRAIN_WAVE_SELECT_ITEM, int32_t)

}  // namespace EVENT_DEFINE

class TrainWavesUI;

// A wave to choose, with a mark if it has a boss.
class TrainWaveItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(int32_t wave);

    Widget<TrainWavesUI> trainUI;  // around it
    Widget<Button> choose_button;

  private:
    void Choose();

    int32_t wave_index_ = 0;
};
using EndlessTrainWaveItem = TrainWaveItem;
struct TrainWaveListAdapter : ListOf<int32_t, TrainWaveItem> {};
using EndlessTrainWaveListAdapter = TrainWaveListAdapter;

// One kind of enemies in a wave: how many, and how much health each has.
class TrainEnemyItem : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    void SetData(const WaveSVO& row, const EnemyVO* enemy);

    Widget<Picture> enemy_icon;
    Widget<Text> enemy_num, enemy_hp;
};

// The player chooses the wave that he calls next, and sees who is in it.
class TrainWavesUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    // Sets the waves of the level. In duels the first wave has no number, and only the doors of one side
    // count.
    void SetWaves(BattleSpawns waves);
    void WaveDropDownChanged(int32_t wave);
    int32_t ChooseWaveIndex() const { return wave_index_; }
    std::vector<WaveSVO> RowsOf(int32_t wave) const;
    // The name of a wave: "3", "3(BOSS)" or "3(充能)".
    std::string NameOf(int32_t wave) const;

    Widget<Button> wave_before_button, open_dropdown_button, wave_after_button;
    engine::Template<TrainEnemyItem> enemy_item;
    Widget<SceneObject> wave_dropdown_gob;
    Widget<Button> close_dropdown_button;
    Widget<TrainWaveListAdapter> trainWaveListAdapter;

  private:
    void OpenWaveDropdown();
    int32_t Count() const;
    void ShowWave();

    BattleSpawns waves_;
    int32_t wave_index_ = 0;
    RowPool<TrainEnemyItem> enemies_;
};

}  // namespace game
