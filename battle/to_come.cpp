// Operations that the rest of a battle already calls and that do nothing yet. Whoever writes one takes it out
// here. Commands that are still to be written stand in their tables: to_come("...").
#include "battle/modes/game_mechanics.h"
#include "battle/robots/pvp_robot_manager.h"

// Mechanics of the map.
namespace game {
void GameMechanicsFreezeHeroManager::SetRandomHero(int32_t, int32_t, int32_t, const std::string&) {}
void GameMechanicsTransferDoorManager::InstantiateDoor(int32_t, int32_t, const MechanicsPlace&) {}
void GameMechanicsTransferDoorManager::InstantiateBurrow(int32_t, int32_t, const MechanicsPlace&) {}
void GameMechanicsInstantiateEnemyManager::InstantiateEnemy(const std::string&, const MechanicsPlace&) {}
void GameMechanicsCureTrapManager::Instantiate(int32_t, int32_t, const MechanicsPlace&) {}
}  // namespace game
INSTANCE(game::GameMechanicsCureTrapManager)
INSTANCE(game::GameMechanicsFreezeHeroManager)
INSTANCE(game::GameMechanicsInstantiateEnemyManager)
INSTANCE(game::GameMechanicsTransferDoorManager)

// AI players.
namespace game {
void PvpRobotManager::Init() {}
void PvpRobotManager::Update() {}
void PvpRobotManager::Clear() {}
}  // namespace game
INSTANCE(game::PvpRobotManager)
