#pragma once

#include <atomic>
#include <cstdint>
#include <deque>
#include <map>
#include <mutex>
#include <set>
#include <vector>

#include "base/cell.h"
#include "base/fixed_array.h"
#include "battle/loop/state_digest.h"
#include "battle/players/player_items.h"
#include "config/constants/game_mode.h"

namespace game {

// The rules of a battle: its waves, the cards of its players, and when it is won or lost. Each mode derives
// its own and overrides what differs.
class BattleData {
  public:
    // Skins by colour: blue, purple, orange, red.
    using CardTiers = std::vector<std::vector<int32_t>>;

    // That of the running battle; null for a mode without one.
    static BattleData* Of(GameMode game_mode);

    // The last wave announced, which may still be to come.
    int32_t current_wave() const { return current_wave_; }
    bool is_running() const { return battle_runing_; }
    bool init_finish() const { return init_finish_; }

    // Wave makers announce each wave ahead of its first frame.
    virtual void SetWaveData(int32_t wave, int32_t start_frame);
    // Only the first call of a battle counts, from whichever thread.
    virtual void Gameover(bool is_blue_win) = 0;
    // Ends the battle without a result.
    virtual void ForceGameOver();
    virtual void FrameUpdate();
    virtual void Clear();
    virtual void AddTo(StateDigest& digest) const;

    // A sorted copy; empty for an unknown player, and before the battle runs.
    virtual CardTiers GetCardPool(int32_t session_id) const;
    virtual bool IsCardInPlayerPool(int32_t session_id, int32_t skin_id) const;
    virtual bool HasHeroCard(int32_t skin_id) const;
    virtual bool HasSeasonHeroes(int32_t skin_id) const;
    virtual void ChangeCardPool(int32_t session_id, int32_t remove_skin_id, int32_t new_skin_id);
    virtual void SetEnemyLimit() {}
    // Stops the countdown to the end of the final wave.
    virtual void EndFinalCountdown() {}

  protected:
    BattleData() = default;
    virtual ~BattleData() = default;

    // The first steps of every mode's Init.
    void Start(GameMode game_mode, int32_t battle_level, int32_t first_wave,
               const std::vector<int32_t>& season_heroes);
    // Whether the battle still ran. It does not any more.
    bool End() { return battle_runing_.exchange(false); }
    void SetCurrentWave(int32_t wave);
    void QueueWaveStart(int32_t wave, int32_t start_frame, int32_t recorded_frame);

    virtual void OnWaveChanged(int32_t, int32_t) {}
    virtual void OnWaveStart(int32_t, int32_t) {}
    virtual void OnFrameUpdateCustom(int32_t) {}
    // An enemy was to be killed by now.
    virtual void OnGameOverTimeReached() {}
    void LimitedTimeEnemyUpdate(int32_t smid, int32_t frames, int32_t session_id);

    GameMode game_mode_ = GameMode::no_in_game;
    int32_t battle_level_ = 0;
    std::atomic<bool> init_finish_{false};

  private:
    void CheckWaveStart(int32_t frame);

    std::atomic<bool> battle_runing_{false};
    tolvi::Cell<int32_t> current_wave_ = 1;
    int32_t first_wave_start_index_ = 0;         // frame
    std::deque<int32_t> next_wave_start_index_;  // frames of the announced waves
    std::set<int32_t> season_heroes_;
    std::map<int32_t, int32_t> limited_time_enemies_;  // by id: the frame
    std::vector<int32_t> game_over_times_;             // frames; some may be there twice
};

}  // namespace game
