#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "config/records/robots.h"
#include "net/messages/battle_records.h"
#include "net/messages/pvp_records.h"

namespace game {

// Whoever has no more than heroes, as rooms tell of their players to a battle: on the blue side, without a
// guild and a skill, on the usual map.
S2C_RoomPlayerState PlainPlayer(int32_t session_id, std::string name, S2C_ImageInfo image, int32_t level);
// The same for a duel.
S2C_PVPReadyFinishPlayerState PlainDuellist(const S2C_RoomPlayerState& player);
// A robot with the heroes of his plan, if there is one, and the cards that all robots have. They have grown
// as far as the plan says for this level of a battle.
S2C_RoomPlayerState PlainRobot(int32_t session_id, std::string name, int32_t robot_level,
                               const GveBotConfigVO* plan, const std::vector<int32_t>& basic_cards,
                               int32_t battle_level = 0);
// The plan of who sits beside people where all share one field: he takes his time, as the battle is theirs.
inline constexpr int32_t shared_field_robot = 7;
// How good the robot is that a duellist meets next, by the last one and how that ended: so that everybody
// wins about every other duel against them.
int32_t NextRobotLevel(int32_t last_level, bool is_won);
// The heroes that a battle of these players has: each of theirs, once.
std::vector<int32_t> SeasonHeroesOf(const std::vector<S2C_ReadyFinishPlayerState>& players);

}  // namespace game
