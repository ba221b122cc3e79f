#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/messages/battle_records.h"
#include "net/messages/gve_records.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/server_feature.h"

namespace game {

// A player's progress in the levels that are fought side by side.
struct LevelRecords {
    std::vector<S2C_GVELevelInfo> levels;  // how far he has come, and what he was paid for it
    int32_t multiple = 1;                  // of the rewards, as he has chosen
    // Milliseconds that the player was offline, and when he was last seen. A victory uses up as much of this
    // time as the battle took, and is then rewarded twice.
    int64_t time_away = 0, seen_at = 0;

    // The latest battle with its rewards, so that a second request gets the same answer.
    std::string battle_uid;
    S2C_GVERankPlayerInfo run;
    bool is_paid = false;
    bool helps = false;  // somebody who has just begun to play, and leads the room
    int32_t times = 1;   // rewards for a victory; 0 without energy
    S2C_UserReward once;
    int64_t help_day = 0;  // on which he was paid for that as often as his character says

    static const tolvi::RecordType Type;
};
constexpr Kept<LevelRecords> level_records{"gve_levels"};

// Saves how a battle in a level has ended for the player.
void KeepRun(const Asked& asked, const Room& room, const C2S_SendGVEBattleResult& result);

// How many times this battle is rewarded, as TimesPaid says.
int32_t TimesOfRun(const Asked& asked, const std::string& battle_uid);
// The rewards that PayRun has given: for waves that were reached for the first time, and for the damage to
// the last boss.
struct PaidRun {
    S2C_UserReward once;
    Messages messages;
};
// Gives the rewards of a battle once. `victory` is the reward for winning the level.
PaidRun PayRun(const Asked& asked, Changes& all, const std::string& battle_uid, int32_t times,
               const Goods& victory);

// Counts anew on each day how often the player was paid for helping, and tells him if that changes the
// number.
Messages BeginDayOfHelp(const Asked& asked);
// Adds the time since the player was last seen, and begins a new day of help. Called when he comes into the
// game.
Messages NoteReturn(const Asked& asked);
// Notes who is online. Called all the time, so that it's known when somebody left.
void SeeWhoIsThere(GameService& service);

}  // namespace game
