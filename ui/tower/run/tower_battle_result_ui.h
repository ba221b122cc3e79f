#pragma once

#include <cstdint>
#include <vector>

#include "engine/core/callback.h"
#include "engine/templates/fields.h"
#include "ui/base/row_pool.h"
#include "ui/heroes/hero_face.h"
#include "ui/tower/run/tower_bars.h"

namespace game {

// One of the rewards to choose from after a battle: a hero, equipment, a relic or a resource.
class TowerRewardItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void SetData(const S2C_TowerRewards& option, const engine::Callback<void()>& chosen);
    void SetReceive(bool is_taken);

    Widget<HeroFace> rewardHeroItem;
    Widget<Button> hero_tips_button;  // all about him
    Widget<Picture> icon;
    Widget<Text> name_text, desc_text;
    Widget<SceneObject> geted_gob;
    Widget<Button> get_button;

  private:
    void Get();
    void ShowHero(int32_t hero);

    engine::Callback<void()> chosen_;
    int32_t hero_ = 0;
};

// The result of a battle in a climb. The player chooses one of several rewards.
class TowerBattleResultUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void BattleResult(const S2C_TowerBattleRewards& rewards);
    // After a lost connection the climb tells whether an option was taken: until then none is.
    void WaitForClimb();

    Widget<TowerTopUI> topUI;
    Widget<TowerButtomUI> buttomUI;
    Widget<Text> hp_text, full_hp_text, blood_text;
    Widget<Text> exp_text, full_exp_text, add_exp_text;
    Widget<SceneObject> lvup_gob;
    Widget<Text> lvup_what_text, lvup_text;
    Widget<Text> gain_text;
    engine::Template<TowerRewardItem> reward_template;
    Widget<Button> back_button;

  private:
    void ShowGain(const S2C_TowerBattleRewards& rewards);
    void ShowGrowth();
    void ChooseReward(int32_t index);
    void TakeReward();
    void Back();

    S2C_TowerBattleRewards battleRewards_;
    RowPool<TowerRewardItem> items_;
    int32_t reward_index_ = -1;
    bool is_taken_ = false;
};

// A line of the final score: what was counted, how often, and the points for it.
class TowerScoreItem : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void SetData(int32_t project, int32_t count);

    Widget<Text> name_text, num_text, score_text;
};

// The final result of a climb.
class TowerBattleFinishUI : public TowerScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;

    void Open() { Object().SetActive(true); }
    void BattleResult(const S2C_TowerChallengeResult& result);
    void ActivityBattleResult(const S2C_ActivityTowerChallengeResult& result);

    Widget<SceneObject> score_parent;
    engine::Template<TowerScoreItem> score_template;
    Widget<SceneObject> difficult_gob;
    Widget<Text> difficult_text, add_text;
    Widget<Text> score_text;
    Widget<SceneObject> reward_gob;
    Widget<Picture> coin_icon;
    Widget<Text> coin_text;
    Widget<SceneObject> no_reward_gob;
    Widget<Button> close_button;

  private:
    void ShowScores(const tolvi::OrderedMap<int32_t, int32_t>& achievements);
    void Leave();

    RowPool<TowerScoreItem> items_;
};

}  // namespace game
