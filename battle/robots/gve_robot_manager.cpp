/*
 * Gives a GveBasicRobot to each robot seat that has both a player and a plan for his level, then
 * passes frames and digest on to them in the order of the seats. Init begins with Clear, so a
 * second call replaces the robots of the first.
 */
#include "battle/robots/gve_robot_manager.h"

#include "battle/combat/heroes/ditai_manager.h"
#include "battle/loop/battle_config_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/robots/robot_players.h"
#include "config/managers/battles/robot_config_manager.h"

namespace game {

void GveRobotManager::Init(const std::vector<int32_t>& sites) {
    Clear();
    const int32_t parts = BattleConfigManager::Instance().GetBattleSubSceneCount();
    const int32_t pads = DitaiManager::Instance().GetDitaiLength();
    // Where all share one field, people have the first pads, which reach furthest.
    const auto first_pad = [&](size_t seat) {
        // With 60 pads and 3 parts, seat 2 starts at pad 40. On one shared field of 60 pads each
        // robot starts at 30, whatever its seat.
        return parts > 1 ? static_cast<int32_t>(seat) * (pads / parts) : pads / 2;
    };
    for (size_t seat = 0; seat < sites.size(); ++seat) {
        const bool is_robot = sites[seat] < 0 || RaidRobotLevel(sites[seat]) > 0;
        const PlayerInGameVO* player = is_robot ? PlayerInGameManager::GetPlayer(sites[seat]) : nullptr;
        const GveBotConfigVO* plan =
            player ? RobotConfigManager::Instance().GetGveBotConfigVO(player->robot_level) : nullptr;
        if (!plan) continue;
        robots_.push_back(std::make_unique<GveBasicRobot>(*player, *plan, first_pad(seat)));
    }
}

void GveRobotManager::FrameUpdate() {
    for (const std::unique_ptr<GveBasicRobot>& robot : robots_) robot->Update();
}

void GveRobotManager::AddTo(StateDigest& digest) const {
    for (const std::unique_ptr<GveBasicRobot>& robot : robots_) robot->AddTo(digest);
}

}  // namespace game

INSTANCE(game::GveRobotManager)
