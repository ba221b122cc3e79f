#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "base/ordered_map.h"
#include "battle/raid/room_files.h"
#include "net/messages/battle_records.h"
#include "net/messages/endless_records.h"
#include "net/messages/raid_records.h"
#include "net/messages/story_records.h"
#include "net/messages/tower_records.h"

namespace game {

// The next battle on this machine, as the states that prepare it have left it, and its player.
struct PreparedBattle {
    int32_t session_id = 0;
    std::string name;
    S2C_ImageInfo image;
    int32_t level = 0;  // of the account

    int32_t battle_level = 1;
    int32_t random_seed = 1;
    std::vector<int32_t> season_heroes;
    S2C_TowerEnterBattleNode tower;  // also for a stone

    // Of modes whose players bring all their heroes.
    int32_t room_id = 0;
    tolvi::OrderedMap<int32_t, S2C_BattleHeroInfo> hero_infos;
    int32_t total_quality = 0;
    std::vector<S2C_GveEquipBattle> pet_equips;
    std::vector<S2C_EquipCombineInfo> combined_equips;
    // Where no server has prepared the battle: the formulas that the player knows, what his pet wears, and
    // his formations.
    std::vector<S2C_EquipCombineInfo> formulas;
    int32_t pet_id = 0;
    std::vector<S2C_GveEquipBattle> pet_gear;
    S2C_FormationEquipCombineBattleInfo formations;
    bool hero_soul_unlock = false;
    tolvi::OrderedMap<int32_t, S2C_HeroSoulBattleItem> hero_souls;
    tolvi::OrderedMap<int32_t, D2D_LineHeroInfo> line_up;
    tolvi::OrderedMap<int32_t, int32_t> endless_talents;
    std::vector<D2D_PlayerActionsVO> vip_actions;  // of the first frame

    // What the player has made by alchemy, and how many times.
    tolvi::OrderedMap<int32_t, int32_t> alchemy;
    S2C_EndlessCarryDataInfo endless_data;  // for practice in the abyss, as the server has told it

    // Battles that were fought before, as they began.
    S2C_ReadyFinishData gve_replay;
    S2C_EndlessGVEReadyFinishData endless_replay;

    S2C_MeZombieStartMqCheck jskp;            // all of a battle in which the player leads monsters
    S2C_RaidStartBattleInfo raid;             // which phase
    std::map<int32_t, RaidFiles> raid_files;  // of the other rooms, by battle level
};

}  // namespace game
