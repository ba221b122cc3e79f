#pragma once

#include <cstdint>
#include <vector>

#include "config/records/events.h"
#include "engine/math/big_int.h"
#include "engine/templates/fields.h"
#include "ui/base/basic_ui_screen.h"
#include "ui/base/row_pool.h"

namespace game {

// One step of what damage to a world boss brings, and how far the player is on the way there.
class PveDamageRewardItem : public BasicUIScreen {
  public:
    struct Step {
        const DamageAwardVo *award = nullptr, *before = nullptr;  // the step before it; null without one
        engine::BigInt from;                                      // where the step before it ends
        engine::BigInt best;                                      // damage of the day
    };

    void ListFields(engine::FieldList& list) override;

    void SetData(const Step& step);
    void UpdateProgressBar(const engine::BigInt& current_damage);

    Widget<SceneObject> jiantou_gob;  // the player is in this one
    Widget<Text> txt_max_damage;      // that it takes
    Widget<Picture> icon;             // of what it brings
    Widget<Text> num;
    Widget<SceneObject> can_receive;                     // reached
    Widget<ProgressBar> current_progress, max_progress;  // in this battle, and on this day

  private:
    float ShareOf(const engine::BigInt& damage) const;

    Step step_;
};
using DamageRewardBasicListAdapter = RowPool<PveDamageRewardItem>;

// All through the battle against a world boss: how much the player has hurt him, and what that brings.
class PveDamageRewardUI : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    Widget<Text> txt_current_damage;
    engine::Template<PveDamageRewardItem> step_template;

  private:
    void ShowSteps();

    std::vector<PveDamageRewardItem::Step> steps_;
    RowPool<PveDamageRewardItem> rows_;
    engine::BigInt damage_;          // as shown
    int32_t next_damage_index_ = 0;  // the first step that the player hasn't passed
};

class PveDamageRewardCanvas final : public engine::View {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<PveDamageRewardUI> pveDamageRewardUI;
};

}  // namespace game
