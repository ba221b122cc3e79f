#pragma once

#include <array>
#include <cstdint>
#include <vector>

#include "engine/ui/drop_down.h"
#include "ui/battle/hud/battle_ui.h"

namespace game {

// Controls a training battle: its level, its waves and its speed, and all that the player takes for nothing.
// All modes share it; differences follow from the mode of the battle.
class TrainUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    void LevelDropDownChanged(int value);
    void SetTrainSpeed(int speed);
    void ChangeMakeEnemyCount(int count);
    // Hides everything but the field and the button that brings the panels back.
    void HideAllUI();
    // Does the same after three seconds. Until then the field and the panels are seen without these buttons.
    void DelayHideAllUI();
    void ShowAllUI();

    Widget<SceneObject> train_ui;
    Widget<Button> quit_button;
    Widget<engine::DropDown> battle_level_drop_down, map_skin_drop_down;
    std::array<Widget<Button>, 4> speed_button;  // 1, 2, 4 and 8 times
    std::array<Widget<Button>, 4> btn_player;    // for how many enemies are made
    Widget<SceneObject> pickers;
    Widget<Button> hero_button, equip_button, fetter_button, hykes_button, alchemy_equip_button;
    Widget<class TrainHeroUI> hero_list_gob;
    Widget<class TrainEquipmentUI> equip_list_gob;
    Widget<class TrainFetterUI> fetter_list_gob;
    Widget<class TrainHykesUI> hykes_list_gob;
    Widget<class EndlessTrainAlchemyEquipmentUI> alchemy_equip_list_gob;
    Widget<class TrainWavesUI> waves;
    Widget<Button> make_enemy_button, make_all_enemy_button, clear_enemy_button, clear_all_record_button;
    Widget<Button> add_gold_button, add_soul_button, btn_sell_all_hero;
    Widget<Button> btn_open_settlement, btn_open_line_ups, hide_ui_button, delay_hide_button;
    Widget<Button> show_ui_button;
    Widget<class SettlementHeroUI> settlementHeroUI;
    Widget<class TrainLineUpsUI> line_ups;
    Widget<class MainConfirmUI> quit_gob;

  private:
    static void ShowField();
    void ShowTabs();
    void ShowLevels();
    void ShowLevel();
    void ShowSeasons();
    void TrainMakeEnemy();
    void TrainMakeAllEnemy();
    void OpenSettlement();
    void OpenQuitGob();
    void ShowPickers();
    void PutBeside(const BasicUIScreen& window);
    void SetAllSeen(bool is_seen);
    void SetHideButtonsSeen(bool are_seen);

    std::vector<int32_t> battle_levels_;
    bool are_pickers_away_ = false;
};
using EndlessTrainUI = TrainUI;
using BSYZTrainUI = TrainUI;

// The hud of training, without the parts that only a real fight needs.
class TrainBattleUI : public BattleUI {};

class TrainBattleSceneCanvasUI : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<TrainUI> trainUI;
    Widget<TrainBattleUI> hud;
};

}  // namespace game
