#pragma once

#include <cstdint>

#include "base/singleton.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_start.h"
#include "battle/modes/battle_data.h"

namespace game {

// One player defends a base: lost when it falls, won when the last final boss is dead or has arrived and the
// base still stands. Towers and stones differ in whom they tell.
class BaseDefenceData : public BattleData {
  public:
    using Result = BattleEvent<ExitGameType, int32_t>;

    void Init(const BattleStart& start, int32_t session_id);
    void SetWaveData(int32_t wave, int32_t next_wave_start_index) override;
    void Gameover(bool is_blue_win) override;
    void ForceGameOver() override;
    // The server has decided the battle: nobody else is told.
    void GameOverByServerSkipResult() { End(); }
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

    int32_t current_blue_hp() const { return current_blue_hp_; }
    int32_t blue_hp_total() const { return blue_hp_total_; }

  protected:
    explicit BaseDefenceData(const Result& result) : result_(result) {}

    void OnGameOverTimeReached() override;

  private:
    void PlayerUnderAttack(bool is_final, int32_t attacked_hp);

    const Result& result_;
    int32_t session_id_ = -1;
    tolvi::Cell<int32_t> blue_hp_total_ = 0, current_blue_hp_ = 0;
};

class TowerGameDataInBattleManager : public BaseDefenceData,
                                     public tolvi::WorldSingleton<TowerGameDataInBattleManager> {
  public:
    TowerGameDataInBattleManager() : BaseDefenceData(battle_events::TOWER_BATTLE_RESULT) {}
};
class StoneGameDataInBattleManager : public BaseDefenceData,
                                     public tolvi::WorldSingleton<StoneGameDataInBattleManager> {
  public:
    StoneGameDataInBattleManager() : BaseDefenceData(battle_events::STONE_BATTLE_RESULT) {}
};

}  // namespace game
