#pragma once

#include <cstdint>
#include <map>

#include "base/concurrent_ref_dictionary.h"
#include "base/singleton.h"
#include "battle/loop/battle_start.h"
#include "battle/modes/base_game_data_in_battle_manager.h"

namespace game {

// Two sides, and each has a crystal: whose breaks first has lost. All players draw their heroes from one
// pool, in which there are only so many of each.
class DuelData : public BaseGameDataInBattleManager {
  public:
    void Init(const BattleStart& start);
    void FrameUpdate() override;
    void Gameover(bool is_blue_win) override;
    void QuitGame() override;
    void Clear() override;
    void AddTo(StateDigest& digest) const override;

    tolvi::Cell<int32_t> blue_hp_total = 0, red_hp_total = 0;
    tolvi::Cell<int32_t> current_blue_hp = 0, current_red_hp = 0;
    tolvi::Cell<int32_t>* SideHp(bool is_blue) override {
        if (!init_finish()) return nullptr;
        return is_blue ? &current_blue_hp : &current_red_hp;
    }

    BaseHp BaseOf(bool is_blue) const override {
        return is_blue ? BaseHp{current_blue_hp, blue_hp_total} : BaseHp{current_red_hp, red_hp_total};
    }

    void AddHeroInPool(int32_t skin_id, int32_t count) override;
    void RemoveHeroInPool(int32_t skin_id) override;
    bool HasHeroInPool(int32_t skin_id) const override;
    // Without those that are out.
    CardTiers GetCardPool(int32_t session_id) const override;

  protected:
    DuelData() = default;

    void PvpPlayerUnderAttack(bool is_blue, int32_t attacked_hp);
    // What some waves bring, whatever the mode.
    void BringRewards(int32_t wave) const;
    void OnWaveStart(int32_t wave, int32_t time_index) override;
    void OnFrameUpdateCustom(int32_t time_index) override;
    bool IsBlueTeam() const { return is_blue_team_; }  // the own player

  private:
    void InitHeroPool();
    void InitHp();
    // Only heroes of these styles are left, each a bit.
    void ResetCardPool(int32_t can_use_card_style) { KeepCardsOfStyles(can_use_card_style); }
    void CheckHpTip(int32_t last_blue_hp, int32_t last_red_hp) const;
    void OnGameOverTimeReached() override;
    // On the main thread: the boss beside the way shows from time to time that it gains strength by being
    // hit.
    void PvpChargeEnemyNum(int32_t boss_smid, const engine::BigInt&, const engine::BigInt&,
                           const engine::BigInt&, bool, const engine::BigInt&);

    tolvi::ConcurrentRefDictionary<int32_t, tolvi::Cell<int32_t>> hits_of_bosses_;
    std::map<int32_t, int32_t> hero_card_pool_;  // by base hero
    bool is_blue_team_ = true;
    bool pvp_check_first_blood_ = true;
};

class PVPGameDataInBattleManager : public DuelData,
                                   public tolvi::WorldSingleton<PVPGameDataInBattleManager> {};

}  // namespace game
