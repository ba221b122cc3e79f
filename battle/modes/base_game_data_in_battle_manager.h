#pragma once

#include <atomic>
#include <cstdint>
#include <deque>
#include <map>
#include <set>
#include <vector>

#include "base/cell.h"
#include "battle/loop/state_digest.h"
#include "battle/modes/card_pools.h"
#include "config/constants/game_mode.h"

namespace game {

struct BattleMap;

// The rules of a battle: its waves, the cards of its players, and when it is won or lost. Each mode derives
// its own and overrides what differs.
class BaseGameDataInBattleManager {
  public:
    using CardTiers = CardPools::Tiers;

    // The rules of the running battle; null for a mode without any.
    static BaseGameDataInBattleManager* Of(GameMode game_mode);

    // The last wave announced, which may still be to come.
    int32_t current_wave() const { return current_wave_; }
    bool battle_runing() const { return battle_runing_; }
    bool init_finish() const { return init_finish_; }
    // Whether wave 1 was announced.
    bool IsFirstWaveKnown() const { return first_wave_start_index_ != 0; }
    // In which frame it comes, or has come.
    int32_t FirstWaveAt() const { return first_wave_start_index_; }

    // Wave makers announce each wave ahead of its first frame.
    virtual void SetWaveData(int32_t wave, int32_t next_wave_start_index);
    // Only the first call of a battle counts, from whichever thread.
    virtual void Gameover(bool is_blue_win) = 0;
    // Ends the battle without a result. It must work when the battle's thread does not, so it does not wait
    // for it.
    virtual void ForceGameOver();
    // The own player leaves before the end.
    virtual void QuitGame() { Gameover(false); }
    virtual void FrameUpdate();
    virtual void Clear();
    virtual void AddTo(StateDigest& digest) const;

    // A sorted copy; empty for an unknown player, in a mode without cards, and before the battle runs.
    virtual CardTiers GetCardPool(int32_t session_id) const {
        return init_finish_ ? cards_.GetCardPool(session_id) : CardTiers();
    }
    // Where all players draw on one pool, in which there are only so many of each hero, whatever their skins.
    virtual void AddHeroInPool(int32_t /*skin_id*/, int32_t /*count*/) {}
    virtual void RemoveHeroInPool(int32_t /*skin_id*/) {}
    virtual bool HasHeroInPool(int32_t /*skin_id*/) const { return true; }
    CardPools& Cards() { return cards_; }
    const CardPools& Cards() const { return cards_; }
    bool HasSeasonHeroes(int32_t skin_id) const { return season_heroes_.contains(skin_id); }
    virtual void SetEnemyLimit() {}
    // How many enemies may live at a time, and the frame in which the battle is lost unless some of them
    // fall; 0 and -1 where their number doesn't matter, or is small enough.
    virtual int32_t GetEnemyLimit() const { return 0; }
    virtual int32_t game_over_time() const { return -1; }
    // Enemies whose time ends in this frame.
    std::vector<int32_t> EnemiesOutOfTime(int32_t frame) const;
    // What a side defends; nothing in modes where it can't be lost. From any thread.
    struct BaseHp {
        int32_t left = 0, total = 0;
    };
    virtual BaseHp BaseOf(bool /*is_blue*/) const { return {}; }
    // What is left of a side, where two fight each other; null elsewhere, and before the battle runs.
    virtual tolvi::Cell<int32_t>* SideHp(bool /*is_blue*/) { return nullptr; }
    // Stops the countdown to the end of the final wave.
    virtual void EndFinalCountdown() {}

  protected:
    BaseGameDataInBattleManager() = default;
    virtual ~BaseGameDataInBattleManager() = default;

    // The first steps of every mode. `first_wave` is the wave before anything was announced.
    void Start(GameMode game_mode, int32_t battle_level, int32_t first_wave,
               const std::vector<int32_t>& season_heroes);
    // Whether the battle still ran. Now it does not any more.
    bool End() { return battle_runing_.exchange(false); }
    void SetCurrentWave(int32_t wave);
    // The wave begins so many frames after the one that was announced.
    void QueueWave(int32_t wave, int32_t announced_frame, int32_t delay = 0);

    virtual void OnWaveChanged(int32_t /*wave*/, int32_t /*next_start_index*/) {}
    virtual void OnWaveStart(int32_t /*wave*/, int32_t /*time_index*/) {}
    // The same, before the players get what the wave brings them: both draw numbers.
    virtual void BeforePlayersStartWave(int32_t /*wave*/) {}
    virtual void OnFrameUpdateCustom(int32_t /*time_index*/) {}
    // An enemy with a time limit still lives.
    virtual void OnGameOverTimeReached() {}
    // One has come that must die in so many frames, or has gone.
    virtual void LimitedTimeEnemyUpdate(int32_t smid, int32_t frames, int32_t session_id);
    void CheckWaveStart(int32_t time_index);

    // All cards of the players that are there now.
    void InitCardPool(CardPools::RedCards red_cards, const std::vector<int32_t>& without = {},
                      CardPools::Bans bans = CardPools::Bans::Hold);
    void KeepCardsOfStyles(int32_t styles) { cards_.KeepStyles(styles); }
    // The pet of the own player, at its seat.
    void InitPet(int32_t session_id, const BattleMap& map);

    GameMode game_mode_ = GameMode::no_in_game;
    int32_t battle_level_ = 0;

  private:
    std::atomic<bool> battle_runing_{false};
    std::atomic<bool> init_finish_{false};
    tolvi::Cell<int32_t> current_wave_ = 1;
    tolvi::Cell<int32_t> first_wave_start_index_ = 0;  // frame; 0 not announced yet
    std::deque<int32_t> next_wave_start_index_;        // frames of the announced waves
    CardPools cards_;
    std::set<int32_t> season_heroes_;
    std::map<int32_t, int32_t> limited_time_enemy_dict_;  // by enemy: the last frame
    std::vector<int32_t> game_over_time_list_;  // frames; an enemy that was given two limits is here twice
};

}  // namespace game
