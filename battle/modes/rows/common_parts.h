#pragma once

#include "battle/combat/soldiers/enemy_deaths.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/commands/command_tables.h"
#include "battle/loop/battle_start.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/loop/mode_rows.h"
#include "config/managers/battles/battle_config_managers.h"
#include "engine/core/world.h"

// What the rows of the modes share.
namespace game {

class BaseGameDataInBattleManager;
class PlayerInGameManager;
class WaveMaker;

template <class Manager>
const ModeBattleConfig& TablesOf() {
    return Manager::Instance();
}

inline constexpr ThreadFrame common_frame{
    [](const BattleStart& start) { GVESoldierSystem::Instance().Init(start); },
    []() -> SoldierSystem& { return GVESoldierSystem::Instance(); }, battle_manager<GVESoldierSystem>, true,
    true};

inline constexpr ThreadFrame frame_of_two_sides{
    [](const BattleStart& start) { PVPSoldierSystem::Instance().Init(start); },
    []() -> SoldierSystem& { return PVPSoldierSystem::Instance(); }, battle_manager<PVPSoldierSystem>, true,
    true};

// Where a city is besieged. Without pets and robots.
template <class Soldiers>
inline constexpr ThreadFrame siege_frame{[](const BattleStart& start) { Soldiers::Instance().Init(start); },
                                         []() -> SoldierSystem& { return Soldiers::Instance(); },
                                         battle_manager<Soldiers>, false, false};

template <class Data, class Waves>
inline constexpr const BattleManager* rules_and_waves[] = {&battle_manager<Data>, &battle_manager<Waves>};

// A mode with the common fighting, its own rules and its own waves.
template <class Players, class Data, class Waves>
constexpr BattleParts CommonParts(void (*init)(const BattleStart& start),
                                  decltype(BattleParts::enemy_dead) enemy_dead,
                                  const ThreadFrame& frame = common_frame) {
    return {.frame = frame,
            .players = []() -> PlayerInGameManager& { return engine::World::Own<Players>(); },
            .data = []() -> BaseGameDataInBattleManager& { return Data::Instance(); },
            .waves = []() -> WaveMaker& { return Waves::Instance(); },
            .init = init,
            .managers = rules_and_waves<Data, Waves>,
            .enemy_dead = enemy_dead,
            .has_robot_queue = false};
}

template <class Data, class Waves>
void InitWaves(const BattleStart& start) {
    Data::Instance().Init(start);
    Waves::Instance().Init(start);
}
// Where the own player has a base.
template <class Data, class Waves>
void InitDefence(const BattleStart& start) {
    Data::Instance().Init(start, BattleUserDBManager::Instance().current_session_id);
    Waves::Instance().Init(start);
}

}  // namespace game
