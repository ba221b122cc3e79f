#pragma once

#include <cstdint>

#include "battle/modes/pvp_random_events.h"
#include "net/messages/pvp.h"
#include "tools/local_server/game_service.h"

namespace game {

// Who has won a duel: what its players claim, and what the server finds out when they can't be believed.

// A player tells how his duel has ended.
Messages TakeDuel(const Asked& asked, const C2S_PVPBattleStatistics& told);
// He asks for the result.
Messages TellDuel(const Asked& asked);
// Counts the player's last duel as lost if he has left it without a report. Called when he leaves its room,
// and before he begins another one.
Messages CountLast(const Asked& asked);
// Gives players the victories that they have claimed once these are decided, whether or not they are still in
// the room: one at a time, as each waits for the disk, and battles get no frames meanwhile.
void DecideClaims(GameService& service);

// That of the next robot which he meets.
int32_t RobotLevelFor(const Asked& asked);

// Clients draw the event of a ranked duel as well.
GameRandomEventType EventOf(const GameService& service, GameMode mode, int32_t random_seed);

}  // namespace game
