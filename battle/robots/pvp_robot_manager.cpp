#include "battle/robots/pvp_robot_manager.h"

#include "battle/players/player_in_game_manager.h"

namespace game {

void PvpRobotManager::InitRobot(const std::vector<int32_t>& sites) {
    for (size_t seat = 0; seat < sites.size(); ++seat) {
        const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(sites[seat]);
        if (player && player->robot_level > 0) {
            robots_.push_back(std::make_unique<PvpBasicRobot>(*player, static_cast<int32_t>(seat)));
        }
    }
}

void PvpRobotManager::Update() {
    for (auto robot = robots_.rbegin(); robot != robots_.rend(); ++robot) (*robot)->Update();
}

void PvpRobotManager::AddTo(StateDigest& digest) const {
    for (const std::unique_ptr<PvpBasicRobot>& robot : robots_) robot->AddTo(digest);
}

}  // namespace game

INSTANCE(game::PvpRobotManager)
