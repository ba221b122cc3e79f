#pragma once

#include <cstdint>

#include "net/messages/friends_records.h"
#include "net/messages/profile_records.h"
#include "tools/local_server/server_feature.h"

namespace game {

class GameService;
struct Ties;

// Whether others see a player as online, and as free to play with them.
enum class Presence : int32_t { Offline = 0, Online = 1, Fighting = 2 };
Presence PresenceOf(GameService& service, int32_t player);

bool IsSample(int32_t player);

inline constexpr int32_t this_server = 1;  // there is no other

// The player's page, as the asking player sees it.
S2C_SimplePannel PageOf(const Asked& asked, int32_t player);
// The player's entry in lists of players.
S2C_FriendVO FriendOf(const Asked& asked, int32_t player);
// Fills any record that shows a player from his page, such as S2C_Relation or S2C_Visitor.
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
    if constexpr (requires { record.server_id; }) record.server_id = this_server;
    return record;
}

// Notes that the asking player has opened this one's page or home. What lists show beside a name doesn't
// count. Half of the sample players visit his page in return.
void KeepVisit(const Asked& asked, int32_t player);
// A player's ties to others, as far as the asking player may know them. For sample players they are made up.
Ties TiesOf(const Asked& asked, int32_t player);
// How many players he follows, and how many follow him.
struct Following {
    int32_t followed = 0, fans = 0;
};
Following FollowingOf(const Asked& asked, int32_t player);

bool AreFriends(const Asked& asked, int32_t player);
// Lists his friends, and what they are doing.
Messages TellFriends(const Asked& asked);
// Whether `player` has blocked the other one.
bool HasBlocked(const Players& players, int32_t player, int32_t other);

// Asks another player for friendship.
Messages AskToBeFriend(const Asked& asked, const C2S_AddFriend& wanted);

}  // namespace game
