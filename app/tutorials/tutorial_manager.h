#pragma once

#include "app/stores/store.h"
#include "app/tutorials/battle_lesson.h"

namespace game {

struct StepVO;

// The tutorials that are battles of their own, on this machine: the one of the base game, and that beside a
// companion. Some channels have another one of it. Which one the player is in says curTutorial_type.
class TutorialManager final : public BattleLesson {
  public:
    static TutorialManager& Instance() { return Store<TutorialManager>(); }

    // Before the battle begins.
    void BaseInit() { Init(TutorialType::BASE, false); }
    void GveInit(bool is_channel) { Init(TutorialType::GVE, is_channel); }

  private:
    void Init(TutorialType type, bool is_channel);
    const StepVO* RowOf(const LessonStep& step) const;

    bool IsPrologue() const override { return false; }
    const ConditionVO* FindCondition(std::string_view id) const override;
    void Show(const std::string& command) override;
    void TellBegin(const LessonStep& step) override;
    void TellEnd(const LessonStep& step) override;
    void ClearUI() override;

    TutorialType type_ = TutorialType::NONE;
    bool is_channel_ = false;
};

}  // namespace game
