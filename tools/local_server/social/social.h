#pragma once

#include <cstdint>

#include "net/messages/friends.h"
#include "net/messages/profile.h"
#include "tools/local_server/server_feature.h"

namespace game {

class GameService;
struct Ties;

// Whether somebody could play with others now, as far as they know.
enum class Presence : int32_t { Offline = 0, Online = 1, Fighting = 2 };
Presence PresenceOf(GameService& service, int32_t player);

bool IsSample(int32_t player);

// As whoever asks sees his page.
S2C_SimplePannel PageOf(const Asked& asked, int32_t player);
// As lists of players show him.
S2C_FriendVO FriendOf(const Asked& asked, int32_t player);
// Any record that shows a player, with what it has of his page: S2C_Relation, S2C_Visitor...
template <class Record>
Record Shown(const S2C_SimplePannel& page) {
    Record record;
    record.session_id = page.session_id;
    record.name = page.name;
    record.image = page.image;
    record.ornament_map = page.ornament_map;
    record.peerage_info = page.peerage_info;
    if constexpr (requires { record.level; }) record.level = page.level;
    if constexpr (requires { record.gender; }) record.gender = page.gender;
    if constexpr (requires { record.rank_level_info = page.rank_level_info; })
        record.rank_level_info = page.rank_level_info;
    if constexpr (requires { record.guild_name; }) record.guild_name = page.guild_name;
    if constexpr (requires { record.guild_icon; }) record.guild_icon = page.guild_icon;
    if constexpr (requires { record.suspended; }) record.suspended = page.suspended;
    return record;
}

// He looks at the other one's page. Half of the sample players look back.
void KeepVisit(const Asked& asked, int32_t player);
// What ties him to others, as whoever asks can know it. Of sample players it's worked out.
Ties TiesOf(const Asked& asked, int32_t player);
// How many he follows, and how many follow him.
struct Following {
    int32_t followed = 0, fans = 0;
};
Following FollowingOf(const Asked& asked, int32_t player);

bool AreFriends(const Asked& asked, int32_t player);
// Whether he wants to hear nothing of the other one.
bool HasBlocked(const Players& players, int32_t player, int32_t other);

// Those who would like to be the player's friend, and still wait for an answer.
Messages AskForFriendship(const Asked& asked);

}  // namespace game
