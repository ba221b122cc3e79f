#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "app/rooms/room_rules.h"
#include "config/constants/game_mode.h"

// The way into other players' rooms, for lists, prompts, invitations and lines of the chat.
namespace game {

// Why the player can't play a level in a room now, as a text key; empty when he can.
std::string_view WhyNot(GameMode mode, int32_t level, RoomWay way = RoomWay::Join);
// The same, and he reads it.
bool IsRefused(GameMode mode, int32_t level, RoomWay way = RoomWay::Join);

// What is fought with there isn't on the device yet, and he reads that.
bool IsStillDownloading(GameMode mode, int32_t level);

// The room's record follows, or a refusal that the player reads.
void Join(GameMode mode, int32_t room, const std::string& password = {});

// The room that he has last asked to join by a line of the chat. Whoever hears the answer forgets it.
struct AskedRoom {
    GameMode mode = GameMode::no_in_game;
    int32_t room = 0;  // 0: none
};
AskedRoom& LastAsked();

}  // namespace game
