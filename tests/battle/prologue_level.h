#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "tests/battle/test_battle.h"

namespace game {

// A level of the prologue with its real tables, waves and map, and these heroes in the player's cards.
class PrologueLevel : public TestBattle {
  public:
    PrologueLevel(int32_t level, const std::vector<int32_t>& heroes, int32_t seed = 7);
    // With a crowd in place of its waves, which walks round the pads and never falls.
    static PrologueLevel WithCrowd(const std::vector<int32_t>& heroes) { return {heroes, Crowd()}; }

    // Those whom new players have.
    static std::vector<int32_t> FirstHeroes();

    // A hero of one star or more, for nothing. Answers its id.
    int32_t Place(int32_t hero, int32_t pad, int32_t star = 0) const;
    // What the player's heroes have done so far.
    int64_t Damage() const;

    enum class End { NotYet, Won, Lost };
    End Ended() const { return *end_; }

  private:
    PrologueLevel(const std::vector<int32_t>& heroes, BattleSpawnsConfigVO spawns);
    static BattleSpawnsConfigVO Crowd();
    static Options OptionsOf(int32_t level, const std::vector<int32_t>& heroes, int32_t seed,
                             BattleSpawnsConfigVO spawns);
    void HearTheEnd() const;

    const std::shared_ptr<End> end_ = std::make_shared<End>(End::NotYet);
};

}  // namespace game
