#include "battle/robots/robot_players.h"

#include <iterator>

#include "base/string_data.h"
#include "battle/tutorials/battle_tutorial_manager.h"
#include "config/managers/battles/plain_player.h"
#include "config/managers/battles/robot_config_manager.h"
#include "engine/core/text.h"

namespace game {

S2C_ImageInfo RobotFace(int32_t number, const S2C_ImageInfo& player) {
    constexpr int32_t neighbours = 4;
    static constexpr const char* faces[] = {"fairy", "barbarian", "archer", "deer", "centaur",
                                            "fox",   "goblin",    "djinn",  "dove"};
    const auto face = [](int32_t index) {
        return engine::Concat("avatar/", faces[static_cast<size_t>(index) % std::size(faces)]);
    };
    const std::string own = face(number);
    return {.image_type = 1, .imageurl = own == player.imageurl ? face(number + neighbours) : own};
}

S2C_RoomPlayerState GveRobotPlayer(int32_t session_id, int32_t robot_level, int32_t battle_level) {
    const RobotConfigManager& config = RobotConfigManager::Instance();
    S2C_RoomPlayerState robot = PlainRobot(
        session_id, tolvi::StringData::Instance().GetString(engine::Concat("ROBOT_", robot_level, "_NAME")),
        robot_level, config.GetGveBotConfigVO(robot_level), config.GetBasicCards(), battle_level);
    robot.image = RobotFace(robot_level, {});
    return robot;
}

int32_t RaidRobotLevel(int32_t session_id) {
    constexpr int32_t first_plan = 4, plans = 3;
    return session_id < first_companion ? 0 : first_plan + (session_id - first_companion) % plans;
}

}  // namespace game
