#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "app/stores/store.h"
#include "base/ordered_map.h"
#include "battle/raid/room_files.h"
#include "engine/math/big_int.h"
#include "net/messages/battle_records.h"
#include "net/messages/endless_records.h"
#include "net/messages/guild_war_records.h"
#include "net/messages/raid_records.h"
#include "net/messages/story_records.h"
#include "net/messages/tower_records.h"

namespace game {

// A hero on the board of a story battle.
struct TrainHeroBattleVO {
    int32_t hero_config_id = 0;  // of the skin
    int32_t hero_star = 0;
    int32_t ditai_index = 0;  // where it stands
    std::vector<int32_t> equips;

    static const tolvi::RecordType Type;
    bool operator==(const TrainHeroBattleVO&) const = default;
};
struct SaveHeroBattleVO {
    std::vector<TrainHeroBattleVO> heros;
    int32_t battle_level = 0;

    static const tolvi::RecordType Type;
};

// What is made ready for the next battle.
struct BattleReady {
    int32_t room_id = -1;
    int32_t battle_level = 1;
    int32_t random_seed = 1;
    std::string battle_uid = "empty";  // for the report of a battle on this machine
    std::vector<int32_t> season_heroes;

    // What the player brings along into a battle on this machine.
    tolvi::OrderedMap<int32_t, S2C_BattleHeroInfo> hero_infos;
    int32_t total_quality = 0;
    tolvi::OrderedMap<int32_t, S2C_HeroSoulBattleItem> hero_soul_battle_attributes_map;
    bool hero_soul_unlock = false;
    std::vector<S2C_GveEquipBattle> pet_equip_list;
    std::vector<S2C_EquipCombineInfo> combine_equip_list;
    tolvi::OrderedMap<int32_t, int32_t> endless_talent_skill_map;
    std::vector<D2D_PlayerActionsVO> vip_actions;
    tolvi::OrderedMap<int32_t, D2D_LineHeroInfo> lineup_hero_info_map;

    // Of single modes.
    S2C_MeZombieStartMqCheck jskp_battle_info;
    S2C_EndlessGVEReadyFinishData endless_replay_data;
    S2C_ReadyFinishData gve_replay_data;
    S2C_RaidStartBattleInfo raid_battle_info;
    std::map<int32_t, RaidFiles> raid_files;  // of its other rooms, by battle level
    S2C_TowerEnterBattleNode tower_battle_info;
    S2C_StoneStoryStartMqCheck stone_battle_info;
    int32_t stone_hero_id = 0;
    S2C_EndlessCarryDataInfo endless_data;
    bool story_battle_is_continue = false;      // right after the level before
    engine::BigInt pve_current_day_max_damage;  // done to the world boss
    int32_t reward_index = 0;                   // for that
    int32_t edit_team_index = 0;
    std::vector<S2C_ReadySquadInfo> ready_squad_infos;  // of the guild war
};

// Hands over from the states that prepare a battle to those that start and settle it. Main thread only; a
// battle gets a copy of the BattleReady.
class BattleReadyManager : public BattleReady {
  public:
    static BattleReadyManager& Instance() { return Store<BattleReadyManager>(); }

    void SetStoryBossData(int32_t curr_level, int32_t seed);
    void SetSinglePrologueBossData(int32_t curr_level, int32_t seed) { SetStoryBossData(curr_level, seed); }
    void SetWorldBossData(int32_t curr_level, const engine::BigInt& damage, int32_t seed);
    void SetWorldBossRewardData(int32_t index) { reward_index = index; }

    // The heroes with which a player left a story battle. They come back in its level and in later ones.
    void SaveStoryBattleHeros(const SaveHeroBattleVO& heroes, int32_t session_id) const;
    std::vector<TrainHeroBattleVO> GetStoryBattleHeros(int32_t level, int32_t session_id) const;

    // The player's best damage to the world boss: pve_current_day_max_damage, also after another start of the
    // client. At midnight it begins anew.
    void SaveBossDamage(const engine::BigInt& damage, int32_t session_id);
    const engine::BigInt& LoadBossDamage(int32_t session_id);
    // How often he has fought the world boss today, or won a hero's stone, on this device: no server tells.
    enum class Daily { BossFights, StoneVictories };
    static void Count(Daily what, int32_t session_id);
    static int32_t Today(Daily what, int32_t session_id);
    // The highest level of cities that his monsters have taken, on this device; 0 before the first.
    static void WinCities(int32_t level, int32_t session_id);
    static int32_t CitiesWon(int32_t session_id);
};

}  // namespace game
