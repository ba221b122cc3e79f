#pragma once

#include <cstdint>

namespace game {

struct S2C_RecommondBattleArrays;

// Gives a player without any team the one that the tables recommend for his level.
class RecommendedTeam {
  public:
    // Checks a level; does nothing when it's called again for the same one.
    void Check(int32_t level);
    // The server's list of the player's teams, if it wasn't there yet when Check was called.
    void Take(const S2C_RecommondBattleArrays& teams);
    void Forget() { level_ = -1; }

  private:
    void Choose() const;

    int32_t level_ = -1;
};

}  // namespace game
