#include "battle/robots/robot_players.h"

#include "base/string_data.h"
#include "config/managers/battles/robot_config_manager.h"
#include "engine/core/text.h"

namespace game {

S2C_RoomPlayerState GveRobotPlayer(int32_t session_id, int32_t robot_level) {
    const RobotConfigManager& config = RobotConfigManager::Instance();
    S2C_RoomPlayerState player{
        .session_id = session_id,
        .name = tolvi::StringData::Instance().GetString(engine::Concat("ROBOT_", robot_level, "_NAME")),
        .skill_info = {.id = -1},
        .is_ready = true,
        .is_blue_team = true,
        .robot_level = robot_level,
        .wealth_warehouse_level = -1};
    const auto add = [&](int32_t hero) { player.gve_hero_list[hero].id = hero; };
    if (const GveBotConfigVO* plan = config.GetGveBotConfigVO(robot_level)) {
        ForEachRow(plan->gve_bot_hero_config,
                   [&](const GveBotHeroConfigVO& row) { add(row.hero_config_id); });
    }
    for (const int32_t hero : config.GetBasicCards()) add(hero);
    return player;
}

}  // namespace game
