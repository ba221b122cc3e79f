#pragma once

#include <cstdint>

#include "base/singleton.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_start.h"
#include "battle/modes/base_game_data_in_battle_manager.h"

namespace game {

class PlayerInGameVO;

// One player defends a base: lost when it falls, won when the last final boss is dead or has arrived and the
// base still stands.
class BaseDefenceData : public BaseGameDataInBattleManager {
  public:
    void Init(const BattleStart& start, int32_t session_id);
    void SetWaveData(int32_t wave, int32_t next_wave_start_index) override;
    void Gameover(bool is_blue_win) override;
    // The server has decided the battle: nobody else is told.
    void GameOverByServerSkipResult() { End(); }
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

    int32_t current_blue_hp() const { return current_blue_hp_; }
    int32_t blue_hp_total() const { return blue_hp_total_; }
    BaseHp BaseOf(bool is_blue) const override {
        return is_blue ? BaseHp{current_blue_hp_, blue_hp_total_} : BaseHp();
    }

  protected:
    BaseDefenceData() = default;

    // Of the base; a player of another mode has none.
    virtual int32_t HpOfBase(const PlayerInGameVO& player) const;
    virtual void Tell(ExitGameType result, int32_t hp_left) const = 0;

    void OnGameOverTimeReached() override;

  private:
    void PlayerUnderAttack(bool is_final, int32_t attacked_hp);

    int32_t session_id_ = -1;
    tolvi::Cell<int32_t> blue_hp_total_ = 0, current_blue_hp_ = 0;
};

class TowerGameDataInBattleManager : public BaseDefenceData,
                                     public tolvi::WorldSingleton<TowerGameDataInBattleManager> {
  public:
    void ForceGameOver() override;

  private:
    void Tell(ExitGameType result, int32_t hp_left) const override;
};

class StoneGameDataInBattleManager : public BaseDefenceData,
                                     public tolvi::WorldSingleton<StoneGameDataInBattleManager> {
  public:
    void ForceGameOver() override;

  private:
    void Tell(ExitGameType result, int32_t hp_left) const override;
};

class StoryGameDataInBattleManager : public BaseDefenceData,
                                     public tolvi::WorldSingleton<StoryGameDataInBattleManager> {
  public:
    // The player leaves.
    void ExitGame();

  private:
    int32_t HpOfBase(const PlayerInGameVO& player) const override;
    void Tell(ExitGameType result, int32_t hp_left) const override;
    void OnWaveStart(int32_t wave, int32_t time_index) override;
};

}  // namespace game
