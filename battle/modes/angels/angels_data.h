#pragma once

#include <cstdint>

#include "battle/modes/pvp_data.h"

namespace game {

// How far the two sides are in a round: a bit for each that has got rid of its enemies.
enum class AngleAndDemonState : int32_t { Battle = 0, Blue_Attack = 1, Red_Attack = 2, Ready = 3 };

// Angels and demons fight in rounds. Whoever has no enemies left first strikes the crystal of the others
// until they have none either; then both make ready for the next round.
class AngleAndDemonGameDataInBattleManager
    : public DuelData,
      public tolvi::WorldSingleton<AngleAndDemonGameDataInBattleManager> {
  public:
    void Init(const BattleStart& start);
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

    // From any thread. Only then may players buy enemies: they come with the round.
    bool IsReadyState() const { return game_state_ == AngleAndDemonState::Ready; }
    // The frame in which the round begins for which they make ready; -1 while one goes on.
    int32_t change_state_time_index() const { return change_state_time_index_; }

  private:
    void SetGameState(int32_t state);
    void OnWaveStart(int32_t wave, int32_t time_index) override;
    void OnFrameUpdateCustom(int32_t time_index) override;
    void CheckGameState(int32_t time_index);
    void BeginRound(int32_t time_index);
    void ShowCrystalOf(bool is_blue) const;
    void BeginAttack(bool is_blue, int32_t time_index);
    void Attack(bool is_blue, int32_t time_index);
    int32_t Interval() const;  // frames between two blows

    static constexpr int32_t never = -1;

    tolvi::Cell<AngleAndDemonState> game_state_ = AngleAndDemonState::Ready;
    int32_t round_ = -1;
    tolvi::Cell<int32_t> change_state_time_index_ = never;
    int32_t next_attack_[2] = {never, never};  // of red and blue
    int32_t battle_start_frame_ = 0;           // more time before the first round
};

}  // namespace game
