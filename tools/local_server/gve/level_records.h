#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "net/messages/battle.h"
#include "net/messages/gve.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/rooms/rooms.h"
#include "tools/local_server/server_feature.h"

namespace game {

// What is kept of the levels that a player fights beside others.
struct LevelRecords {
    std::vector<S2C_GVELevelInfo> levels;  // how far he has come, and what he was paid for it
    int32_t multiple = 1;                  // of the rewards, as he has chosen
    // How long he was out of the game, in ms, and when he was last in it. Each victory that it covers
    // uses its length up, and pays once more.
    int64_t time_away = 0, seen_at = 0;

    // The latest battle. What it brings stays the same however often he asks.
    std::string battle_uid;
    S2C_GVERankPlayerInfo run;
    bool is_paid = false;
    bool helps = false;  // somebody who has just begun to play, and leads the room
    int32_t times = 1;   // that a victory pays: 0 without energy
    S2C_UserReward once;
    int64_t help_day = 0;  // when he was last paid for that

    static const tolvi::RecordType Type;
};
constexpr Kept<LevelRecords> level_records{"gve_levels"};

// A battle in a level has ended for him.
void KeepRun(const Asked& asked, const Room& room, const C2S_SendGVEBattleResult& result);

// Pays what a battle brings once: for waves that he has reached, and for the damage to the last boss, which
// brings something each time, too.
struct PaidRun {
    int32_t times = 1;
    S2C_UserReward once;
    Messages messages;
};
// `victory` is what one in this level brings.
PaidRun PayRun(const Asked& asked, const std::string& battle_uid, const Goods& victory);

// He comes into the game.
Messages CountTimeAway(const Asked& asked);
// Now and then, so that it is known when somebody has gone.
void SeeWhoIsThere(GameService& service);

}  // namespace game
