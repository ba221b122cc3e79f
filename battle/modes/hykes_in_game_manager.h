#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/cell.h"
#include "base/concurrent_ref_dictionary.h"
#include "base/singleton.h"
#include "battle/loop/state_digest.h"
#include "battle/modes/hykes_in_game_vo.h"
#include "battle/players/refusal.h"
#include "config/constants/game_mode.h"
#include "engine/core/ref.h"

namespace game {

// The perks of the players, called hykes. After some waves each player may choose one of a few; if nobody
// does, the battle does it after a while.
class HykesInGameManager : public tolvi::WorldSingleton<HykesInGameManager> {
  public:
    void Init(const tolvi::FixedArray<int32_t>& players, GameMode game_mode, int32_t battle_level);
    void Clear();
    void AddTo(StateDigest& digest) const;

    // A wave begins. Each mode has waves of its own that bring perks.
    void SetWave(int32_t wave);
    // The same for a wave of the table that a guide names, from the main thread.
    void PopupSinglePrologueGuideHykes(std::string_view wave_id);
    // Gives the players of a tower the perks that they brought along.
    void TowerInitHykes();
    // One of this level that the player does not have yet, for winning against others.
    void PvpFinalRewardCreatHykes(int32_t session_id, int32_t level);

    // 1 when the player has it now, or 0.
    int32_t AddHykes(int32_t session_id, int32_t hykes_id);
    // Commands.
    Refusal ChooseHykes(int32_t session_id, int32_t hykes_id);
    Refusal TrainChooseHykes(int32_t session_id, int32_t hykes_id);
    Refusal TrainHykesClear(int32_t session_id);

    // Whether players choose a perk when this wave of a level begins. From any thread.
    static bool IsHykesWave(GameMode mode, int32_t battle_level, int32_t wave);
    // From any thread. Empty for an unknown player.
    tolvi::FixedArray<int32_t> GetHykesIdList(int32_t session_id) const;
    tolvi::FixedArray<int32_t> GetCurrentSelectingHykes(int32_t session_id) const;
    // The frame in which the battle chooses for those who haven't.
    int32_t ChooseUntil() const { return choose_until_; }
    int32_t HykesCount(int32_t session_id) const { return GetHykesIdList(session_id).Count(); }
    bool IsHasHykes(int32_t session_id, int32_t hykes_id) const {
        return GetHykesIdList(session_id).Contains(hykes_id);
    }

  private:
    struct Player : engine::Referable {
        explicit Player(int32_t session_id) : perks(session_id) {}

        HykesInGameVO perks;
        tolvi::ConcurrentList<int32_t> offer;  // to choose from; empty: nothing
    };

    Player* Find(int32_t session_id) const;
    void Give(int32_t session_id, Player& player, int32_t hykes_id) const;
    // With the chances of each level of perks.
    void Offer(const std::vector<int32_t>& percent);
    bool IsGuided() const;  // the level has the perks of the prologue
    std::vector<int32_t> PerksOfLevel(int32_t level) const;
    void PopupHykes(int32_t session_id) const;
    void AutoChooseHykes(int32_t seconds);
    void ChooseFor(int32_t session_id);

    bool is_init_ = false;
    GameMode game_mode_ = GameMode::no_in_game;
    int32_t battle_level_ = 0;
    int32_t current_wave_ = 0;
    tolvi::Cell<int32_t> choose_until_ = 0;
    std::vector<int32_t> sessions_;
    tolvi::ConcurrentRefDictionary<int32_t, engine::Shared<Player>> players_;
};

}  // namespace game
