/*
 * Opens a room on the server for a battle named in the table and starts the battle as soon as the
 * room is there. Each starter registers a listener for the server's word about the room, then asks
 * for the room; the listener sends the request to start. The table reaches the rest of the program
 * through the feature at the end.
 */
#include <algorithm>

#include "app/battles/local_battles.h"
#include "app/feature.h"
#include "config/constants/game_mode.h"
#include "net/messages/battle.h"
#include "net/messages/endless.h"
#include "net/messages/mgve.h"
#include "net/messages/pvp.h"
#include "net/messages/rooms.h"
#include "net/messages/shared.h"
#include "net/messages/win_or_die.h"

// Battles on a server, without the screens where players meet.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// Levels below first_level are raised to it: gve_room with level 0 asks for 3. The listener is set
// before the request goes out, so that the answer finds it.
template <int32_t first_level, auto open, auto opened, auto start>
void StartInRoom(int32_t level) {
    Preparation& next = NextBattle();
    next.Listen(opened, [](const S2C_CreatorRoomFinish& room) {
        const int32_t id = room.room_id;  // before the question and its answer are forgotten
        NextBattle().AskById(start, C2S_StartBattle{.room_id = id});
    });
    next.Ask(open, {.level = std::max(level, first_level)});
}
// Here the start needs no room id, so nothing of the answer is kept.
void StartSiege(int32_t level) {
    Preparation& next = NextBattle();
    next.Listen(answer::BSYZ_CREATE_ROOM, [] { NextBattle().Ask(ask::WIN_OR_DIE_START_BATTLE); });
    next.Ask(ask::BSYZ_CREATE_ROOM, {.level = std::max(level, 1)});
}
// The level is ignored, but the parameter stays so that the function fits the table; the mode is
// fixed by the template for the same reason.
template <GameMode mode>
void StartDuel(int32_t) {
    Preparation& next = NextBattle();
    next.Listen(answer::PVP_UPDATE_ROOM_INFO, [] { NextBattle().Ask(ask::PVP_START_MATCHING); });
    next.Ask(ask::PVP_CREATOR_ROOM, {.mode = static_cast<int32_t>(mode)});
}

constexpr BattleRow battles[] = {
    {"gve_room", StartInRoom<3, ask::CREATOR_ROOM, answer::CREATOR_ROOM, ask::START_BATTLE>},
    {"mgve_room",
     StartInRoom<1, ask::MGVE_CREATE_ROOM, answer::MGVE_CREATE_ROOM_FINISH, ask::MGVE_START_BATTLE>},
    {"endless_room", StartInRoom<1, ask::ENDLESS_GVE_CREATE_ROOM, answer::ENDLESS_GVE_CREATE_ROOM,
                                 ask::ENDLESS_START_BATTLE>},
    {"bsyz_room", StartSiege},
    {"pvp_room", StartDuel<GameMode::pvp_1v1>},
    {"pvp_rank", StartDuel<GameMode::pvp_1v1_rank>},
    {"pvp_team_room", StartDuel<GameMode::pvp_nvn>},
};

}  // namespace

namespace features {
// Without extern a const at this level would be visible in this file alone.
extern const Feature room_battles{.battles = battles};
}

}  // namespace game
