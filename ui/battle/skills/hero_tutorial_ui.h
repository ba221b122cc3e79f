#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "engine/templates/fields.h"
#include "ui/battle/hud/own_player_view.h"
#include "ui/tutorial/target_marks.h"

namespace game {

class BasicHero;
struct ArrowMoveVO;
struct ShowArrowVO;
struct StepVO;

// A finger that moves from a widget to a hero on the field, again and again.
class HeroTutorialFinger : public BasicUIScreen {
  public:
    static constexpr bool starts_hidden = true;

    void ListFields(engine::FieldList& list) override;
    void OnLateStep() override;

    void SetData(const engine::Ref<SceneObject>& start, int32_t target_smid);
    void SetTarget(int32_t smid) { target_ = smid; }
    void Clear() { Object().SetActive(false); }

    Widget<Picture> finger;

  private:
    engine::Ref<SceneObject> start_;
    int32_t target_ = -1;
    float seconds_ = 0;  // of this pull
};

// Teaches how to aim a hero's skill: in the first battles where an ally in its reach needs it. Does nothing
// in battles without such a tutorial.
class HeroTutorialUI : public OwnPlayerView {
  public:
    void ListFields(engine::FieldList& list) override;
    void OnShow() override;
    void OnStep() override;

    bool IsRunning() const { return step_ != none || next_step_ != none; }

    Widget<HeroTutorialFinger> finger;
    Widget<TargetMarks> arrow_gob;

  protected:
    void Refresh(const PlayerInGameVO& me) override;

  private:
    static constexpr int32_t none = -1;

    void SetUseSkillHeroSmid(int32_t smid) { chosen_ = smid; }
    void OnHeroTutorialSkillUse();
    void GotoStep(int32_t step, float delay);
    void StartStep();
    void FinishCurretStep();
    void HeroTutorialFinish();
    void HeroTutorialStop();
    void ShowArrowTip(const ShowArrowVO& arrow);
    void ShowFingerMove(const ArrowMoveVO& move);
    void ClearUI();
    const StepVO* Step() const;

    int32_t step_ = none, next_step_ = none;
    float next_delay_ = 0;               // seconds
    std::optional<float> seconds_left_;  // of a step that ends by itself
    int32_t chosen_ = none;              // the hero whose skill the player uses next
    int32_t target_ = none;              // the hero whom it would help
    bool is_finished_ = false;
};

}  // namespace game
