// Operations that the rest of a battle already calls and that do nothing yet. Whoever writes one takes it out
// here. Commands that are still to be written stand in their tables: to_come("...").
#include "battle/robots/pvp_robot_manager.h"

// AI players.
namespace game {
void PvpRobotManager::Init() {}
void PvpRobotManager::Update() {}
void PvpRobotManager::Clear() {}
}  // namespace game
INSTANCE(game::PvpRobotManager)
