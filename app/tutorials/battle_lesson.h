#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "app/handlers/listener.h"
#include "app/tutorials/battle_facts.h"
#include "app/tutorials/step_cursor.h"
#include "config/constants/tutorial_type.h"
#include "config/records/tutorial.h"

namespace game {

// A step of a battle's tutorial, from whichever table. Ids of commands and conditions.
struct LessonStep {
    std::string name;
    int32_t number = -1;  // for statistics
    std::vector<std::string> commonds, conditions;
    std::vector<TutorialFinishVO> finishs;   // any of them ends it
    float delay = 0;                         // frames until the next one
    int32_t return_step = StepCursor::none;  // shown again when the player does something else
};
struct LessonPlan {
    std::vector<LessonStep> steps;
    TutorialType type = TutorialType::NONE;  // that is over with the last one
    bool is_recorded = false;                // the server hears of each step
    bool has_skip = true;
    bool ends_battle = false;
};

// A tutorial in a battle. A step begins when its conditions hold, does what its commands say, and ends when
// the player has done what it waits for, or has it already. All that may change the battle are commands of
// his own, so a server that plays the battle again comes to the same. Times are frames of the battle. While a
// step lets the battle stand still, it goes on as soon as the player acts.
class BattleLesson : public StepCursor, public engine::Referable, protected Listener {
  public:
    // The one that runs; null without one, and then the player may do everything.
    static BattleLesson* Running();
    // Whether one is prepared whose first step will begin as soon as the player sees the field.
    static bool IsAhead();

    // In each frame of the battle's screen.
    void FrameUpdate();
    void Clear();
    void FinishCurretTutorial();
    // The player wants to hear no more.
    void OnSkip();
    // The battle is over.
    void StopTutorial();
    // Nobody can do what the step asks for: the player may do what he likes until he has.
    void LetGo();
    // The player can do what the step asks for again: the battle waits for him as before.
    void TakeBack();

    bool IsHasTutorial() const { return !plan_.steps.empty(); }
    bool isRuning() const { return stage_ == Stage::Running; }
    bool is_ShowSkip() const { return plan_.has_skip; }
    const LessonStep* GetCurrentStep() const;  // null between two of them
    // The first of this type that came for the player; -1 without one.
    int32_t GetEnemy(int32_t type) const;

    // What the step that runs lets the player do. By skins; the last two may end it.
    bool IsShareHero() const { return Awaits("sharehero"); }
    bool isCanHeroPutDown() const { return IsPrologue() || Awaits("battlehero_put_down"); }
    bool TutorialArrowMoveFinish(int32_t pad) const;
    bool TutotialIsCanBattleHeroPutDown(int32_t hero) { return MayTake("battlehero_put_down", hero); }
    bool TutorialEquipMoveFinish(int32_t hero) { return MayTake("equip_move_finish", hero); }

  protected:
    BattleLesson() = default;
    ~BattleLesson();

    void Prepare(LessonPlan plan);
    void Start();
    void EndStep();
    // Ends the step if it waits for this. Another value of the same kind was a wrong one.
    void Finish(std::string_view by, std::string_view value = {});

    virtual bool IsPrologue() const = 0;
    virtual const ConditionVO* FindCondition(std::string_view id) const = 0;
    // Tell whoever draws the steps.
    virtual void Show(const std::string& command) = 0;
    virtual void TellBegin(const LessonStep& step) = 0;
    virtual void TellEnd(const LessonStep& step) = 0;
    virtual void ClearUI() = 0;

  private:
    // The player has done something of this kind, which may be another thing than the step waits for.
    void Check(std::string_view finish);
    void Hear();
    bool MayBegin(const LessonStep& step) const;
    void BeginStep(const LessonStep& step);
    void ReturnStep();
    bool Awaits(std::string_view finish) const;
    bool MayTake(std::string_view finish, int32_t hero);
    void Record(const std::vector<const LessonStep*>& steps, bool are_skipped, bool are_sent) const;
    void SkipRest();
    void SuccessStep();
    void End();

    LessonPlan plan_;
    enum class Stage : uint8_t { Over, Prepared, Running } stage_ = Stage::Over;
    bool is_free_ = false;  // LetGo
    int32_t frame_ = 0;     // of the last update
    WaveClock clock_;
    int32_t waveNum = 0;                         // that steps have let come
    std::map<int32_t, int32_t> have_enemy_list;  // by type: the first one
    bool is_clear_enemylist = false;             // once all of a step is shown
};

}  // namespace game
