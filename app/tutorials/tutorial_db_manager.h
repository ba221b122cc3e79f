#pragma once

#include <cstdint>
#include <utility>
#include <vector>

#include "app/stores/server.h"
#include "app/stores/store.h"
#include "base/number_set.h"
#include "config/constants/tutorial_type.h"
#include "net/messages/account.h"

namespace game {

// Which tutorials the player has finished. None is open, and all that he has to see is seen; but hints that
// are given once count as tutorials, too.
class TutorialDBManager {
  public:
    static TutorialDBManager& Instance() { return Store<TutorialDBManager>(); }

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

}  // namespace game
