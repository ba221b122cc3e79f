#pragma once

#include <cstdint>
#include <string_view>
#include <utility>
#include <vector>

#include "app/stores/server.h"
#include "base/number_set.h"
#include "base/singleton.h"
#include "config/constants/tutorial_type.h"
#include "net/messages/account.h"

// Tutorials and guides are switched off: none is open, none runs, and all that the player has to see is seen.
namespace game {

// What the player has finished is kept all the same: hints that are given once count as tutorials, too.
class TutorialDBManager : public tolvi::Singleton<TutorialDBManager> {
  public:
    void SetDataStep(std::vector<int32_t> steps) { steps_ = std::move(steps); }
    void UpDataStep(std::vector<int32_t> steps) { steps_ = std::move(steps); }
    void Clear() { steps_.clear(); }

    bool IsFinishGroup(TutorialType type, int32_t group) const {
        return tolvi::HasNumber(steps_, WordOf(type) + group % 32);
    }
    void SetTutorialFinishValue(TutorialType type, int32_t group) {
        tolvi::AddNumber(steps_, WordOf(type) + group % 32);
    }
    void SendUpdateTutorial() const {
        Server::Send(C2S_MESSAGE_TYPE::UPDATE_TUTORIAL, C2S_UpdateTutorial{.tutorial_steps = steps_});
    }

    bool GetIsOpenTutorial(TutorialType, bool) const { return false; }
    bool IsFinish(TutorialType) const { return true; }

    int32_t singleprologueBaseID = 0;  // of the battle that a player's first steps are; 0: none

  private:
    static int32_t WordOf(TutorialType type) { return static_cast<int32_t>(type) * 32; }

    std::vector<int32_t> steps_;  // a word for each type
};

struct TutorialMainManager : tolvi::Singleton<TutorialMainManager> {
    bool IsFinish() const { return true; }
    // Whether it wants to know when this screen comes and goes.
    bool IsNeedUICheck(std::string_view) const { return false; }

    int32_t current_step_id = -1;
    bool is_has_step_run = false;
};

// The steps of the levels that teach a new player.
struct TutorialBattleManager : tolvi::Singleton<TutorialBattleManager> {
    bool IsHasTutorial() const { return false; }
};

class GuideManager : public tolvi::Singleton<GuideManager> {
  public:
    bool isRuning() const { return false; }
    bool IsHasStep() const { return false; }
    bool IsNeedUICheck(std::string_view) const { return false; }
    bool GetIsOpenGuide() const { return false; }
    bool IsMainFinish() const { return true; }
    void SendNetSave() {}
};

}  // namespace game
