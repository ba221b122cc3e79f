#pragma once

#include "app/stores/store.h"
#include "app/tutorials/battle_lesson.h"

namespace game {

// The steps of the levels that teach a new player: his first battle.
class TutorialBattleManager final : public BattleLesson {
  public:
    static TutorialBattleManager& Instance() { return Store<TutorialBattleManager>(); }

    // Before the battle's screens are there: their buttons are to tell.
    void Init(int32_t battle_level);

  private:
    bool IsPrologue() const override { return true; }
    const ConditionVO* FindCondition(std::string_view id) const override;
    void Show(const std::string& command) override;
    void TellBegin(const LessonStep& step) override;
    void TellEnd(const LessonStep& step) override;
    void ClearUI() override;
};

}  // namespace game
