#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "base/fixed_array.h"
#include "base/singleton.h"
#include "battle/players/player_items.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed.h"

namespace game {

// What players have done in a battle. Nothing in a battle depends on it, and outside one nothing is counted.
class StatisticsManager : public tolvi::WorldSingleton<StatisticsManager> {
  public:
    void Init(const tolvi::FixedArray<engine::Shared<const PlayerRoomInfoVO>>& players);
    void Clear();

    void InitPlayerGold(int32_t session_id, int32_t value);
    void AddGlod(int32_t session_id, int32_t value);
    void AddSpendGold(int32_t session_id, int64_t value);
    void AddSoul(int32_t session_id, engine::Fixed value);
    void ReduceSoul(int32_t session_id, engine::Fixed value);
    void SetPopulationLevel(int32_t session_id, int32_t level);
    void UpdatePopLimit(int32_t session_id, int32_t pop_limit);

    void AddObtainEquip(int32_t session_id, int32_t equipment_config_id);
    void AddHeroStarupCount(int32_t session_id, int32_t star);
    void AddHeroGold(int32_t session_id, int32_t hero_smid, int64_t gold);
    void AddFetter(int32_t session_id, int32_t bond_index);

    void AddNeedHeroNum(int32_t session_id);
    void AddUseHeroCount(int32_t session_id, int32_t colour);
    void BuyHeroCostGold(int32_t session_id, int32_t gold);
    void AddRefreshShopCostGold(int32_t session_id, int32_t gold);
    void AddBuyEquipCount(int32_t session_id);
    void AddBuySoulBuffNum(int32_t session_id, int32_t buff_id);
    void AddEquipShow(int32_t session_id, int32_t equipment_config_id);
    void AddEquipSelect(int32_t session_id, int32_t equipment_config_id);
    void ClearGoldBossDamage(int32_t session_id);

    // Perks that were offered, taken, and all that the player has.
    void AddHykesShow(int32_t session_id, const std::vector<int32_t>& hykes_ids);
    void AddHykesSelect(int32_t session_id, int32_t hykes_id);
    void SetHykes(int32_t session_id, const tolvi::FixedArray<int32_t>& hykes_ids);

    void AddEnemy(int32_t session_id, std::string_view enemy_prefab);
    void AddKillCount(int32_t session_id, int32_t enemy_smid, int32_t enemy_type);
    void AddGoldBossDamage(int32_t session_id, const engine::BigInt& damage);
    void SetNeverReachedMonsterNumLimit(int32_t session_id);
    void SetPlayerHP(int32_t session_id, bool is_blue, int32_t current_hp, int32_t total_hp);
    void UpdateWaveData(int32_t wave, int32_t time_index);

    // When the battle is decided.
    void SetDataWhenBattleResult();
    void SetMVP(int32_t session_id);
};

}  // namespace game
