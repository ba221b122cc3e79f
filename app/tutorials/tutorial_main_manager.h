#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "app/handlers/listener.h"
#include "app/stores/store.h"
#include "app/tutorials/step_cursor.h"
#include "config/constants/tutorial_type.h"

namespace engine {
class SceneObject;
}

namespace game {

struct StepMainVO;

// The tutorial of the hall, and of the way into raids. Its steps stand in groups, and each waits for what the
// player has, where he is or what he sees: whenever something of that changes, the first step whose
// conditions hold begins. The last one of a group closes it for good. TutorialMainUI shows them.
class TutorialMainManager : public StepCursor, public engine::Referable, Listener {
  public:
    static TutorialMainManager& Instance() { return Store<TutorialMainManager>(); }

    // After the login, before there are screens: their buttons are to tell.
    void Init();
    // In the hall: what the player hasn't been taught yet may begin.
    void MainInit();
    // In each frame of the hall.
    void Update(float seconds);
    // Until the next MainInit.
    void Clear();
    // The player has been away, in a battle: after each, the hall may teach something more.
    void LeaveHall();

    void FinishCurretTutorial();
    // All that is left counts as taught.
    void SkipTutorial();

    bool IsFinish() const;
    bool IsRuning() const { return isRuning; }
    // Null without one.
    const StepMainVO* GetCurrentStep() const;
    // Whether it wants to know when this screen comes and goes.
    bool IsNeedUICheck(std::string_view key) const;
    // By its path on the hall's canvas; null when there is none.
    static engine::SceneObject* GetFindTransform(std::string_view path);

    bool is_has_step_run = false;  // one runs, or could at once

  private:
    void Hear();
    void StateDO();
    void SetStep(int32_t id);
    void StartStep(const StepMainVO& step);
    void EndStep();
    void ReturnStep();
    void ClearUI(const StepMainVO& step);
    void AnyFinish();
    void SuccessTutorial(TutorialType type);
    void LookAtScreens();
    bool IsMet(const StepMainVO& step);
    bool IsMet(std::string_view condition);

    void OnButton(const std::string& key);
    void OnState(const std::string& state);
    void OnScreen(const std::string& key, std::string_view finish);
    void OnData();

    bool isRuning = false;
    std::string curState;                       // of the game
    std::vector<std::string> wait_openui_list;  // what a step waits for to be seen
    std::vector<int32_t> finished_;             // steps since the hall was entered
    bool has_fought_ = true;                    // since something was taught, or before the login
};

}  // namespace game
