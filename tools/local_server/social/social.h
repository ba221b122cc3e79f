#pragma once

#include <cstdint>

#include "net/messages/friends.h"
#include "tools/local_server/server_feature.h"

namespace game {

class GameService;

// Whether somebody could play with others now.
enum class Presence : int32_t { Offline = 0, Online = 1, Fighting = 2 };
Presence PresenceOf(GameService& service, int32_t player);

bool IsSample(int32_t player);

// As lists of players show him.
S2C_FriendVO FriendOf(const Asked& asked, int32_t player);
bool AreFriends(const Asked& asked, int32_t player);

// Those who would like to be the player's friend, and still wait for an answer.
Messages AskForFriendship(const Asked& asked);

}  // namespace game
