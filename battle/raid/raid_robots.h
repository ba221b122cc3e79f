#pragma once

#include <cstdint>
#include <initializer_list>
#include <map>
#include <set>
#include <utility>
#include <vector>

#include "battle/raid/raid_message.h"
#include "battle/robots/scripted_player.h"
#include "config/constants/battle_define.h"
#include "net/messages/battle_records.h"

namespace game {

// Players of a room who have long given no command. What a phase wants of them is done for them. The first
// time half of the time to do it is over by then, as perhaps they watch, and will answer themselves.
class RaidSleepers {
  public:
    // Whether somebody counts as one, by the frame of his last command. Who only reads what his bag holds
    // gives none, either; but at the beginning the others lose if his heroes don't come soon.
    static bool IsAsleep(int32_t last_command, int32_t now) {
        constexpr int32_t beginning = 30 * BATTLE_DEFINE::FRAME_RATE;
        return now - last_command >= (last_command <= beginning ? beginning : 2 * beginning);
    }

    void SetPlayers(std::vector<int32_t> asleep);
    const std::vector<int32_t>& Players() const { return players_; }

    // Who has hardly any heroes, and room for more, gets some for his own gold: nobody else guards his gate,
    // and all would lose with him. Called once a second.
    std::vector<D2D_PlayerActionsVO> PlaceHeroes(int32_t now);
    // Whether he has left this undone for so many frames. Called once a second for as long as it's wanted.
    bool IsDue(int32_t session_id, const D2D_CommondVO& deed, int32_t now, int32_t patience);

  private:
    struct Wanted {
        int32_t since, latest;  // frames
    };
    std::vector<int32_t> players_;
    std::map<int32_t, ScriptedPlayer> hands_;        // who places them, while he sleeps
    std::set<int32_t> answered_for_;                 // since they sleep
    std::map<std::vector<int32_t>, Wanted> wanted_;  // by player and kind of command
};

// The robots of one room, when a phase wants something of its players that no other battle does: votes,
// tasks, riddles. They fight by themselves (battle/robots). A phase says how they answer, by
// RaidPhase::answer, which is called once a second in each room and may ask all that screens may ask.
//
//     void Agree(RaidRobots& robots) {
//         if (RaidSyncMeaasgeManager::Instance().Now()->GetCurrentMakeCannonReadyFailTimeIndex() < 0) return;
//         for (const int32_t robot : robots.session_ids)
//             robots.Do(robot, command::agree_raid_make_cannon_ready_enemy(true));
//     }
class RaidRobots {
  public:
    using Actions = std::vector<D2D_PlayerActionsVO>;

    // Others may wait for players who have lost their connection: it's as if they were robots.
    RaidRobots(int32_t room, int32_t now, std::vector<int32_t> robots, std::vector<int32_t> lost = {});
    // Only does what is due for sleepers, as if they were lost, too.
    RaidRobots(int32_t room, int32_t now, RaidSleepers& sleepers, const std::vector<int32_t>& lost);

    const int32_t room_index;
    const int32_t frame;
    const std::vector<int32_t> lost_players;
    const std::vector<int32_t> session_ids;  // with those

    // Who else fights in their room, and may decide for them. Nobody waits for who has left.
    std::vector<int32_t> People() const;

    // With the next frame. Players have so many frames to do it themselves.
    void Do(int32_t session_id, D2D_CommondVO command, int32_t time = usual_time);
    // The same for what all rooms hear.
    void Tell(int32_t session_id, SyncMeaasgeType type, std::initializer_list<RaidValue> values = {},
              int32_t time = usual_time);

    Actions TakeActions() { return std::exchange(actions_, {}); }

  private:
    static constexpr int32_t usual_time = 20 * BATTLE_DEFINE::FRAME_RATE;

    RaidSleepers* const sleepers_ = nullptr;
    Actions actions_;
};

}  // namespace game
