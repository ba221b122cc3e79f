#include "battle/raid/raid_robots.h"

#include "battle/commands/raid_choices_commands.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/robots/robot_players.h"
#include "config/managers/lookup.h"

namespace game {

namespace {

std::vector<int32_t> Joined(std::vector<int32_t> first, const std::vector<int32_t>& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

}  // namespace

RaidRobots::RaidRobots(int32_t room, int32_t now, std::vector<int32_t> robots, std::vector<int32_t> lost)
    : room_index(room),
      frame(now),
      lost_players(std::move(lost)),
      session_ids(Joined(std::move(robots), lost_players)) {}

std::vector<int32_t> RaidRobots::People() const {
    std::vector<int32_t> people;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players) return people;
    for (const int32_t player : players->player_session_ids.GetReadOnlyArray()) {
        if (RaidRobotLevel(player) == 0 && !Has(session_ids, player)) people.push_back(player);
    }
    return people;
}

void RaidRobots::Do(int32_t session_id, D2D_CommondVO command) {
    actions_.push_back({.session_id = session_id, .cmds = std::move(command)});
}

void RaidRobots::Tell(int32_t session_id, SyncMeaasgeType type, std::initializer_list<RaidValue> values) {
    std::vector<int32_t> numbers;
    for (const RaidValue& value : values) {
        numbers.insert(numbers.end(), value.Numbers().begin(), value.Numbers().end());
    }
    Do(session_id, command::sync_message(static_cast<int32_t>(type), frame, room_index, numbers));
}

}  // namespace game
