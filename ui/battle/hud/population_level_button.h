#pragma once

#include <cstdint>

#include "ui/battle/hud/cost_view.h"
#include "ui/battle/hud/own_player_view.h"

namespace game {

struct PopulationShop;

// Buys room for more heroes; in levels where the room grows by itself, it tells in which wave.
class PopulationLevelButton : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<SceneObject> population_level_gob;
    Widget<Button> population_level_up_button;
    Widget<Text> gain_text;  // what the next level brings
    Widget<ProgressBar> current_pop_exp;
    Widget<CostView> population_level_up_cost_gold, population_level_up_cost_soul;
    Widget<Text> population_wave_text;  // in place of the cost; or that there's no more to be had
    // The room that a battle begins with.
    Widget<SceneObject> population_level_up_bkg;
    Widget<Text> population_level_up_left;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    // In which wave there will be more room; 0 if it doesn't come with the waves.
    static int32_t GetNextPopUpWave(const PlayerInGameVO& me, const PopulationShop& level);
    void SetPopulationWave(int32_t wave);
    void ShowGain(int32_t room);
    void ShowFull();
    void PopulationLevelUp();
    void ShowPopulationLimitTips() const;
    void SetPopulationLimit(bool show) const;

    int32_t next_levelup_wave_ = 0;  // 0: it's paid for
    bool brings_room_ = true;
};

}  // namespace game
