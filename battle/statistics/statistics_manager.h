#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/concurrent_list.h"
#include "base/concurrent_ref_dictionary.h"
#include "base/fixed_array.h"
#include "base/singleton.h"
#include "battle/players/player_items.h"
#include "battle/statistics/player_statis_vo.h"
#include "engine/math/big_int.h"
#include "engine/math/fixed.h"

namespace game {

// What the settlement compares players by.
enum class PlayerStatisType : int32_t {
    FINAL_BOSS_DAMAGE = 0,
    GOLD = 1,
    SOUL = 2,
    POPULATION_LEVEL = 3,
    DAMAGE = 4,
    KILL_COUNT = 5,
    GOLD_CHALLENGE_LEVEL = 6,
    EQUIP_CHALLENGE_LEVEL = 7,
    EXTRA_ADD_GOLD = 8,
    KILL_OTHER_PLAYER_ENEMY_COUNT = 9,
    CONTROL = 10,
    EQUIPMENT_COUNT = 11,
    DPG = 12,
    HYKES = 13,  // shown as pictures
    REFRESH_SHOP_COST_GOLD = 14,
    BUF_HOER_COST_GOLD = 15,
};

// What players have done in a battle. Nothing that decides it depends on this, and outside a battle nothing
// is counted. It stays for the settlement, which clears it.
class StatisticsManager : public tolvi::WorldSingleton<StatisticsManager> {
  public:
    void Init(const tolvi::FixedArray<PlayerStatisVO::RoomInfo>& players);
    void Clear();
    // For training.
    void TrainClear();

    // From any thread. Null for a player who has done nothing yet.
    engine::Shared<PlayerStatisVO> GetPlayerStaisVO(int32_t session_id) const;
    std::vector<int32_t> GetPlayerStaisSmids() const;
    int32_t GetCurrentWave() const { return current_wave_; }
    int64_t play_start_time() const { return play_start_time_; }  // ms since 1970
    engine::BigInt GetPlayerStatistic(PlayerStatisType type, int32_t session_id) const;
    // The same as players read it.
    std::string GetPlayerStatisticsValue(PlayerStatisType type, int32_t session_id) const;
    // Players, the greatest first.
    std::vector<StatisVO> GetPlayerTotalDamageSTA() const;
    std::vector<StatisVO> GetPlayerTotalKillCountSTA() const;
    PlayerFinalBossDamageRankVO GetPlayerFinalBossDamageRankVO(int32_t session_id) const;
    bool raid_phase_2_mistake() const { return raid_phase_2_mistake_; }      // firing a cannon has failed
    bool raid_phase_1_full_hp() const { return raid_phase_1_full_hp_; }      // no base was hit
    bool raid_l_2_phase_1_hero_be_hit() const { return raid_hero_be_hit_; }  // by the cannon of an enemy

    // All others belong to the battle, which tells of everything here.
    void InitPlayerGold(int32_t session_id, int32_t value);
    void AddGlod(int32_t session_id, int32_t value);
    void AddSpendGold(int32_t session_id, int64_t value);
    void AddSoul(int32_t session_id, engine::Fixed value);
    void ReduceSoul(int32_t session_id, engine::Fixed value);
    void BuyHeroCostGold(int32_t session_id, int32_t gold);
    void AddRefreshShopCostGold(int32_t session_id, int32_t gold);
    void SetPopulationLevel(int32_t session_id, int32_t level);
    void UpdatePopLimit(int32_t session_id, int32_t pop_limit);

    void AddNeedHeroNum(int32_t session_id);
    void AddHeroStarupCount(int32_t session_id, int32_t star);
    void AddUseHeroCount(int32_t session_id, int32_t colour);
    void AddUseHeroSkillCount(int32_t session_id);
    void AddHeroGold(int32_t session_id, int32_t hero_smid, int64_t gold);
    void AddFetter(int32_t session_id, int32_t bond_index);

    // By whose hero it was, or by who has got it.
    void AddShareHeroBought(int32_t session_id, int32_t hero_config_id);
    void AddShareHeroBackpack(int32_t session_id, int32_t hero_config_id);
    void AddTeammateBuyYourOrangeHeroNum(int32_t session_id);
    void AddBuyShareHero(int32_t session_id, int32_t hero_config_id);
    void AddBuyTeammateHeroTimes(int32_t session_id);
    void ShareEquipSuccess(int32_t session_id, int32_t equipment_config_id);

    void AddObtainEquip(int32_t session_id, int32_t equipment_config_id);
    void AddBuyEquipCount(int32_t session_id);
    void AddSynthesisEquipCount(int32_t session_id, int32_t count);
    void AddSmeltFormula(int32_t session_id, int32_t formula_id);
    void AddAlchemyObtainEquip(int32_t session_id, int32_t equipment_config_id);
    void AddEquipShow(int32_t session_id, int32_t equipment_config_id);
    void AddEquipSelect(int32_t session_id, int32_t equipment_config_id);
    void AddEquipSell(int32_t session_id, int32_t equipment_config_id);
    void AddUseItem(int32_t session_id, int32_t item_config_id);
    void AddBuySoulBuffNum(int32_t session_id, int32_t buff_id);
    void AddUseFormation(int32_t session_id, int32_t formation_config_id, int32_t trigger_id);
    void AddActivatedFormation(int32_t session_id, int32_t formation_id, int32_t anima_index);
    void AddActivatedAnima(int32_t session_id, int32_t anima_id);

    // Perks that were offered, taken, and all that the player has.
    void AddHykesShow(int32_t session_id, const std::vector<int32_t>& hykes_ids);
    void AddHykesSelect(int32_t session_id, int32_t hykes_id);
    void SetHykes(int32_t session_id, const tolvi::FixedArray<int32_t>& hykes_ids);
    void SetHykes(int32_t session_id, int32_t hykes_id, int32_t buff_id);

    void AddEnemy(int32_t session_id, std::string_view enemy_prefab);
    void AddPlaceMonsterNum(int32_t session_id);
    void AddKillCount(int32_t session_id, int32_t enemy_smid, int32_t enemy_type);
    void AddGoldBossDamage(int32_t session_id, const engine::BigInt& damage);
    void ClearGoldBossDamage(int32_t session_id);
    void SetNeverReachedMonsterNumLimit(int32_t session_id);
    void SetPlayerIsBlue(int32_t session_id, bool is_blue);
    // The base of a side was hit.
    void SetPlayerHP(int32_t session_id, bool is_blue, int32_t current_hp, int32_t total_hp);
    void UpdateWaveData(int32_t wave, int32_t time_index);
    void UpdateRaidHeroBeHit() { raid_hero_be_hit_ = true; }

    // When the battle is decided.
    void FailByFinalBoss(int32_t session_id);
    // Adds up what each hero has done. In training the battle goes on behind its result, and still counts.
    void SetDataWhenBattleResult(bool goes_on = false);
    // The player stays the best one unless somebody else was better at anything.
    void SetMVP(int32_t session_id);

  private:
    using Player = engine::Shared<PlayerStatisVO>;

    // The player's record: there is always one while a battle counts. Null between battles.
    PlayerStatisVO* CheckStatisticsPlayer(int32_t session_id);
    // Null also for who has none yet.
    PlayerStatisVO* Existing(int32_t session_id) const;
    void InitStatisticsPlayer(int32_t session_id, const PlayerStatisVO::RoomInfo& info);
    std::vector<Player> Players() const;
    template <class Number>
    std::vector<StatisVO> Rank(tolvi::Cell<Number> PlayerStatisVO::*measure) const;

    void ListenToBattle();
    void IgnoreBattle();
    void EventAddLog(int64_t attacker, engine::BigInt damage, bool is_critical, bool is_killed,
                     int32_t owner_session_id, int32_t enemy_type);
    void Dizzy(int32_t caster_smid, int32_t frames);
    void AddBoss(int32_t session_id, int32_t boss_smid);
    void ExtraAddGold(int32_t session_id, engine::Fixed amount);
    void UpdateRaidPhase_2_Mistake() { raid_phase_2_mistake_ = true; }

    tolvi::Cell<bool> init_finish_ = false;
    tolvi::Cell<int32_t> current_wave_ = -1;
    tolvi::Cell<int32_t> current_wave_start_time_index_ = -1;  // frame
    tolvi::Cell<int64_t> play_start_time_ = 0;
    tolvi::Cell<bool> raid_phase_2_mistake_ = false, raid_phase_1_full_hp_ = true, raid_hero_be_hit_ = false;
    tolvi::ConcurrentRefDictionary<int32_t, Player> players_;
    tolvi::ConcurrentList<int32_t> session_ids_;  // of those
};

}  // namespace game
