#pragma once

#include <cstdint>

#include "app/stores/question.h"

namespace game {

struct S2C_RecommondBattleArrays;

// Gives a player without any team the one that the tables recommend for his level.
class RecommendedTeam {
  public:
    // Checks the level of the room on this page; does nothing when it's called again for the same one.
    void CheckRecommondTips(const engine::Component& page, int32_t level);
    void Forget() { level_ = -1; }

  private:
    void ShowRecommond(const S2C_RecommondBattleArrays& teams);

    int32_t level_ = -1;
    Question teams_;  // those that are known may be for the abyss
};

}  // namespace game
