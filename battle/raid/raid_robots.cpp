#include "battle/raid/raid_robots.h"

#include <algorithm>
#include <numeric>

#include "battle/combat/heroes/ditai_manager.h"
#include "battle/commands/raid_choices_commands.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/robots/robot_players.h"
#include "config/constants/frame_sync_action_type.h"
#include "config/managers/lookup.h"

namespace game {

namespace {

std::vector<int32_t> Joined(std::vector<int32_t> first, const std::vector<int32_t>& second) {
    first.insert(first.end(), second.begin(), second.end());
    return first;
}

}  // namespace

void RaidSleepers::SetPlayers(std::vector<int32_t> asleep) {
    players_ = std::move(asleep);
    std::erase_if(answered_for_, [&](int32_t player) { return !Has(players_, player); });
    std::erase_if(hands_, [&](const auto& entry) { return !Has(players_, entry.first); });
}

std::vector<D2D_PlayerActionsVO> RaidSleepers::PlaceHeroes(int32_t now) {
    // In the beginning perhaps he reads what his first ones do.
    const int32_t few = now < 90 * BATTLE_DEFINE::FRAME_RATE ? 3 : 5;
    constexpr double patience = 5;  // seconds: perhaps he watches, or has just come back
    const double seconds = now / static_cast<double>(BATTLE_DEFINE::FRAME_RATE);
    const ScriptedPlayer::Style in_a_hurry{.slowness = 0.3, .first_action = seconds + patience};
    const std::vector<int32_t>& sites = BattleUserDBManager::Instance().userDB.sites;
    std::vector<D2D_PlayerActionsVO> actions;
    for (const int32_t id : players_) {
        const PlayerInGameVO* player = PlayerInGameManager::GetPlayer(id);
        if (!player || player->heroInBattleSMID.Count() >= few || player->population < 1) continue;
        std::vector<int32_t> pads(static_cast<size_t>(DitaiManager::Instance().GetDitaiLength()) /
                                  sites.size());
        const auto seat = std::ranges::find(sites, id) - sites.begin();
        std::iota(pads.begin(), pads.end(), static_cast<int32_t>(seat * std::ssize(pads)));
        ScriptedPlayer& hands =
            hands_.try_emplace(id, ScriptedPlayer(in_a_hurry, id, std::move(pads), id)).first->second;
        D2D_CommondVO command = hands.Next(seconds);
        if (!command.args.empty()) actions.push_back({.session_id = id, .cmds = std::move(command)});
    }
    return actions;
}

bool RaidSleepers::IsDue(int32_t session_id, const D2D_CommondVO& deed, int32_t now, int32_t patience) {
    constexpr size_t kind = 2;  // numbers: the command, and of one to all rooms what it says
    if (!Has(players_, session_id)) return false;
    const bool is_for_all = deed.args.at(0) == static_cast<int32_t>(FrameSyncActionType::sync_message);
    std::vector<int32_t> key(deed.args.begin(), deed.args.begin() + (is_for_all ? kind : 1));
    key.push_back(session_id);
    Wanted& wanted = wanted_.try_emplace(std::move(key), Wanted{now, now}).first->second;
    if (now - wanted.latest > BATTLE_DEFINE::FRAME_RATE) wanted.since = now;
    wanted.latest = now;
    if (now - wanted.since >= patience) answered_for_.insert(session_id);
    return answered_for_.contains(session_id);
}

RaidRobots::RaidRobots(int32_t room, int32_t now, std::vector<int32_t> robots, std::vector<int32_t> lost)
    : room_index(room),
      frame(now),
      lost_players(std::move(lost)),
      session_ids(Joined(std::move(robots), lost_players)) {}

// Sleepers come first: the first one may speak for all.
RaidRobots::RaidRobots(int32_t room, int32_t now, RaidSleepers& sleepers, const std::vector<int32_t>& lost)
    : room_index(room),
      frame(now),
      lost_players(Joined(sleepers.Players(), lost)),
      session_ids(lost_players),
      sleepers_(&sleepers) {}

std::vector<int32_t> RaidRobots::People() const {
    std::vector<int32_t> people;
    const PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!players) return people;
    for (const int32_t player : players->player_session_ids.GetReadOnlyArray()) {
        if (RaidRobotLevel(player) == 0 && !Has(session_ids, player)) people.push_back(player);
    }
    return people;
}

void RaidRobots::Do(int32_t session_id, D2D_CommondVO command, int32_t time) {
    if (sleepers_ && !sleepers_->IsDue(session_id, command, frame, time / 2)) return;
    actions_.push_back({.session_id = session_id, .cmds = std::move(command)});
}

void RaidRobots::Tell(int32_t session_id, SyncMeaasgeType type, std::initializer_list<RaidValue> values,
                      int32_t time) {
    std::vector<int32_t> numbers;
    for (const RaidValue& value : values) {
        numbers.insert(numbers.end(), value.Numbers().begin(), value.Numbers().end());
    }
    Do(session_id, command::sync_message(static_cast<int32_t>(type), frame, room_index, numbers), time);
}

}  // namespace game
