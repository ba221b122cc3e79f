#pragma once

#include <cstdint>
#include <vector>

#include "config/records/events.h"
#include "engine/math/big_int.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/lists/list_adapter.h"

namespace game {

// A step of the damage to a world boss, with its reward and the player's progress.
class PveDamageRewardItem : public BasicUIScreen {
  public:
    struct Step {
        const DamageAwardVo* award = nullptr;  // null for an empty place
        engine::BigInt from;                   // where the step before it ends
        engine::BigInt best;                   // damage of the day
    };

    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    void SetData(const Step& step);
    void UpdateProgressBar(const engine::BigInt& current_damage);
    // The player's damage to the boss.
    static engine::BigInt DamageNow();

    Widget<SceneObject> show_gob;     // all of it
    Widget<SceneObject> jiantou_gob;  // the player is in this one
    Widget<Text> txt_max_damage;      // that this step needs
    Widget<Picture> icon;             // of what it brings
    Widget<Text> num;
    Widget<SceneObject> can_receive;                     // reached
    Widget<ProgressBar> current_progress, max_progress;  // in this battle, and on this day

  private:
    float ShareOf(const engine::BigInt& damage) const;

    Step step_;
    engine::BigInt damage_;  // as last shown
};
struct DamageRewardBasicListAdapter : ListOf<PveDamageRewardItem::Step, PveDamageRewardItem> {};

// Shown from the beginning of the fight against a world boss: the player's damage, and the rewards for it.
class PveDamageRewardUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStart() override;
    void OnStep() override;

    Widget<Text> txt_current_damage;
    Widget<SceneObject> steps_gob;

  private:
    std::vector<PveDamageRewardItem::Step> steps_;
    engine::Ref<DamageRewardBasicListAdapter> adapter_;
    int32_t next_damage_index_ = 0;  // the first step that the player hasn't passed
};

class PveDamageRewardCanvas final : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnStep() override;

    Widget<PveDamageRewardUI> pveDamageRewardUI;
};

}  // namespace game
