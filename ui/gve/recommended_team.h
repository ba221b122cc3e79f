#pragma once

#include <cstdint>

namespace game {

struct S2C_RecommondBattleArrays;

// Whoever comes into a level without any team of his own gets one that the tables recommend for it.
class RecommendedTeam {
  public:
    // Once for each level.
    void Check(int32_t level);
    // The player's own teams, when they weren't known yet.
    void Take(const S2C_RecommondBattleArrays& teams);
    void Forget() { level_ = -1; }

  private:
    void Choose() const;

    int32_t level_ = -1;
};

}  // namespace game
