#pragma once

#include <cstdint>
#include <deque>
#include <utility>
#include <vector>

#include "engine/math/fixed_vector.h"
#include "ui/battle/hud/frame_countdown.h"
#include "ui/battle/hud/own_player_view.h"

// Blocks at the upper edge of every battle screen.
namespace game {

// The money that the player can spend.
class EconomyBlock : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<SceneObject> gold_gob, soul_gob;  // a level may go without souls
    Widget<Text> gold_text, soul_text;
    Widget<Text> soul_add_text;  // souls that come by themselves

  protected:
    void Refresh(const PlayerInGameVO& me) override;
};

// The population of the heroes on the field, and of how many there is room for.
class PopulationBlock : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    Widget<Text> population_show_text;

    void OnStep() override;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    // A change of the population flies here from the hero, and is counted when it arrives.
    struct Change {
        int32_t population;
        double until;  // seconds of the runtime, whatever becomes of it
    };
    void HeroPopulationTip(int32_t population, engine::FixedVec3 hero);
    void ShowPopulationChangeTips();
    void PlayPopAddAnimation(int32_t exp);
    void ShowPopulationLevelUp();
    void Count(const PlayerInGameVO& me);

    std::deque<Change> coming_;
};

// Where too many living enemies are the defeat: how many there are, and the limit. Hidden elsewhere.
class EnemyLimitBlock : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    Widget<SceneObject> limit_gob;
    Widget<Picture> enemy_icon;
    Widget<Text> enemy_limit;
    Widget<ProgressBar> enemy_limit_bar;
    Widget<SceneObject> red_tip;  // hidden unless there are too many
    Widget<Text> txt_red_tip;

  private:
    // Counts down to the defeat, with a sound and a beat for the last seconds.
    void CountLastSeconds(int32_t end);

    int32_t alive_ = -1, limit_ = -1;  // as last shown
    int32_t seconds_left_ = 0;
};

// Where enemies who reach the base are the defeat: what is left of it. The block beside the waves shows the
// other side's base, or the own one where the limit of enemies has taken its place.
class BaseHpBlock : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    Widget<SceneObject> hp_gob;  // hidden in battles without a base
    Widget<Picture> hp_icon;
    Widget<Text> hp_text;
    Widget<ProgressBar> hp_bar;
    bool is_beside_waves = false;  // of the layout

  private:
    std::pair<bool, int32_t> shown_{false, -1};  // whether it's the player's own, and what is left of it
};

}  // namespace game
