#pragma once

#include <cstdint>
#include <memory>
#include <vector>

#include "base/serialization/row.h"
#include "battle/combat/physics/map_paths.h"
#include "config/constants/game_mode.h"
#include "config/records/maps.h"

namespace game {

// What a battle takes from its map.
struct BattleMap {
    BattleMap() = default;
    explicit BattleMap(const MapDataConfigVO& file);

    tolvi::Rows<DiTaiConfigVO> pads;
    tolvi::Rows<DoorGroupData> door_group;  // by seat
    tolvi::Rows<PetPosConfigVO> pet_pos;    // by seat
    MapPaths paths;
};

// What a battle begins with (BeginBattle). Who plays it, and in which season, is known when its players come.
struct BattleStart {
    GameMode game_mode = GameMode::no_in_game;
    int32_t battle_level = 0;
    int32_t random_event = 0;  // of a duel: GameRandomEventType
    bool is_blue_team = true;
    std::vector<int32_t> season_heroes;
    std::shared_ptr<const BattleMap> map = std::make_shared<const BattleMap>();
};

}  // namespace game
