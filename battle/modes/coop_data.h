#pragma once

#include <cstdint>
#include <vector>

#include "base/singleton.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/battle_start.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "net/messages/battle_records.h"

namespace game {

class PlayerInGameManager;

// How many enemies may be alive at once: so many for each player, and what he adds to them.
int32_t EnemyLimitWith(const PlayerInGameManager& players, int32_t each);

// Players fight side by side: lost when too many enemies have been alive for too long, or when one with a
// time limit outlives it. Some modes also have a time for the final wave.
class CoopData : public BaseGameDataInBattleManager {
  public:
    void Init(const BattleStart& start);
    void SetEnemyLimit() override;
    void Gameover(bool is_blue_win) override;
    void QuitGame() override;
    void EndFinalCountdown() override { is_final_wave_ = false; }
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

    int32_t GetEnemyLimit() const override { return enemy_limit_; }
    int32_t game_over_time() const override { return game_over_time_; }

    // The frame in which the battle is lost unless the final bosses fall; 0 while there is none.
    int32_t final_wave_end() const { return is_final_wave_ ? final_wave_end_.Get() : 0; }

    // When the black store opens.
    virtual int32_t BlackStoreWave() const;

  protected:
    using QuitType = GVE_BATTLE_RESULTVO::QuitType;

    static constexpr int32_t usual_black_store_wave = 21;

    CoopData() = default;

    // Base heroes that never come here.
    virtual std::vector<int32_t> HeroesLeftOut() const { return {}; }
    virtual int32_t FinalWaveFrames() const;
    // For each player; 0 is the usual one.
    virtual int32_t EnemyLimitOfLevel() const { return 0; }
    // Whoever leaves before the end has lost, unless there is none.
    virtual bool HasEnd() const { return true; }
    virtual void Tell(bool is_win, QuitType quit) const;
    // Whoever has not won has not finished the last wave either.
    C2S_SendGVEBattleResult ResultOf(bool is_win) const;

    void OnWaveChanged(int32_t wave, int32_t next_start_index) override;
    void OnWaveStart(int32_t wave, int32_t time_index) override;
    void OnFrameUpdateCustom(int32_t time_index) override;
    void OnGameOverTimeReached() override { Gameover(false); }
    void UpdateFinalWave();
    bool IsFinalWave() const { return is_final_wave_; }
    // Once the buffs of the players count.
    virtual void OnBuffsKnown() { SetEnemyLimit(); }

    // What buffs change.
    struct Changes {
        int32_t enemy_limit = 0;         // for all players together
        int32_t time_with_too_many = 0;  // frames
    };
    void SetChanges(const Changes& changes) { changes_ = changes; }
    void ShortenFinalWave(int32_t frames) { final_wave_time_left_ -= frames; }

  private:
    // Nobody loses any more once the rest is for points.
    bool CanBeLost() const;
    void OpenBlackStore() const;
    void FinalWave() { is_final_wave_ = true; }

    tolvi::Cell<bool> is_final_wave_ = false;
    tolvi::Cell<int32_t> final_wave_time_left_ = 0;  // frames
    tolvi::Cell<int32_t> final_wave_end_ = 0;        // for screens
    tolvi::Cell<int32_t> enemy_limit_ = 0;
    tolvi::Cell<int32_t> game_over_time_ = -1;
    Changes changes_;
};

class SinglePrologueGameDataInBattleManager
    : public CoopData,
      public tolvi::WorldSingleton<SinglePrologueGameDataInBattleManager> {
    int32_t EnemyLimitOfLevel() const override;
    int32_t BlackStoreWave() const override { return usual_black_store_wave; }
    void Tell(bool is_win, QuitType quit) const override;
};

class MGveGameDataInBattleManager : public CoopData,
                                    public tolvi::WorldSingleton<MGveGameDataInBattleManager> {};

}  // namespace game
