#pragma once

#include <cstdint>

namespace game {

struct S2C_RecommondBattleArrays;

// Gives a player without any team the one that the tables recommend for his level.
class RecommendedTeam {
  public:
    // Checks a level; does nothing when it's called again for the same one.
    void Check(int32_t level);
    // The server's list of the player's teams, for which Check asks.
    void Take(const S2C_RecommondBattleArrays& teams);
    void Forget() { *this = {}; }

  private:
    int32_t level_ = -1;
    bool awaits_teams_ = false;
};

}  // namespace game
