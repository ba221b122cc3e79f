#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "base/cell.h"
#include "base/ordered_map.h"
#include "base/published.h"
#include "net/messages/battle_records.h"

namespace game {

// A row of a ranking, the greatest key first.
struct StatisVO {
    engine::BigInt key;  // what is measured
    int32_t value = 0;   // whose it is: a hero on the field, or a player

    bool operator==(const StatisVO&) const = default;
};

// Rows with equal keys keep their order.
void SortStatisVO(std::vector<StatisVO>& rows);

struct EquipmentStaisVO {
    int32_t equipment_config_id = 0;
    int32_t level = 0;

    bool operator==(const EquipmentStaisVO&) const = default;
};

struct BossVO {
    int32_t boss_id = 0;    // the enemy on the field
    int32_t make_time = 0;  // frame
    bool is_dead = false;

    bool operator==(const BossVO&) const = default;
};

// A player's share of the damage to the final boss, for the settlement.
struct PlayerFinalBossDamageRankVO {
    engine::BigInt current_damage;
    int32_t session_id = 0;
    tolvi::OrderedMap<int32_t, S2C_AccompanyOrnament> ornament_map;
    S2C_ImageInfo image;
    std::string name;
};

// What a hero did in a wave, or, once the battle is decided, in all of them.
struct HeroInBattleStaisVO {
    // What a hero wears. The records of its waves share it.
    template <class Item>
    using Worn = std::shared_ptr<tolvi::Published<std::vector<Item>>>;

    int32_t player_session_id = 0;
    tolvi::Cell<int32_t> hero_smid = 0;
    tolvi::Cell<int32_t> skin_id = 0;
    tolvi::Cell<int32_t> star = 0;
    tolvi::Cell<int32_t> ditai_index = 0;
    Worn<EquipmentStaisVO> equipmentStaisVOs =
        std::make_shared<tolvi::Published<std::vector<EquipmentStaisVO>>>();
    Worn<int32_t> alchemy_equipment_staisvos = std::make_shared<tolvi::Published<std::vector<int32_t>>>();
    int32_t born_index = 0;              // frame
    tolvi::Cell<int32_t> end_index = 0;  // frame; 0 while it is on the field
    tolvi::Cell<engine::BigInt> damage;
    tolvi::Cell<engine::BigInt> charging_damage;   // done to charging bosses
    tolvi::Cell<engine::BigInt> gold_boss_damage;  // done to gold bosses
    tolvi::Cell<engine::BigInt> dps;
    tolvi::Cell<int64_t> kill = 0;
    tolvi::Cell<int64_t> control = 0;  // frames
    tolvi::Cell<int64_t> gold = 0;
};

// By base hero for a wave, by the hero on the field for the whole battle.
using HeroStatisTable = tolvi::OrderedMap<int32_t, std::shared_ptr<HeroInBattleStaisVO>>;

}  // namespace game
