#pragma once

#include <cstdint>

#include "ui/battle/hud/cost_view.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

// Buys room for more heroes; in levels where the room grows by itself, it tells in which wave.
class PopulationLevelButton : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<SceneObject> population_level_gob;
    Widget<Button> population_level_up_button;
    Widget<Text> population_level_text, population_limit_text;  // what the next level brings
    Widget<Text> txt_pop_exp;
    Widget<ProgressBar> current_pop_exp;
    Widget<CostView> population_level_up_cost_gold, population_level_up_cost_soul;
    Widget<Text> population_wave_text;  // in place of the cost
    // The room that a battle begins with.
    Widget<SceneObject> population_level_up_bkg;
    Widget<Text> population_level_up_left;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    void SetPopulationWave(const PlayerInGameVO& me, int32_t exp);
    void ShowProgress(int32_t done, int32_t whole) const;
    void ShowFull() const;
    void PopulationLevelUp() const;
    void ShowPopulationLimitTips() const;
    void SetPopulationLimit(bool show) const;

    int32_t next_levelup_wave_ = 0;
};

}  // namespace game
