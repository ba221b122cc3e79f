#include "app/text/list_orders.h"

#include <limits>
#include <tuple>

#include "app/stores/belongings/play_with_adorn_vo.h"
#include "app/stores/people/guild.h"
#include "engine/core/utf8.h"
#include "net/messages/friends_records.h"

namespace game {

namespace {

// When somebody was last seen, in ms; the present is later than any time.
int64_t LastSeen(const UserGuildMemberVO& member) {
    constexpr int64_t present = std::numeric_limits<int64_t>::max();
    if (member.online == 0) return member.offline_time;
    return member.online == 1 ? present : present - 1;
}

int32_t RoomRank(const S2C_FriendVO& player) {
    constexpr int32_t online = 1;
    constexpr int32_t in_a_game = 2;
    return player.state == online ? 2 : player.state == in_a_game ? 1 : 0;
}

}  // namespace

bool ListOrders::SortLevel_Down(const Member& a, const Member& b) {
    return a.level > b.level;
}
bool ListOrders::SortContribute_Down(const Member& a, const Member& b) {
    return std::tie(a.contribution, a.week_contribution) > std::tie(b.contribution, b.week_contribution);
}
bool ListOrders::SortScore_Down(const Member& a, const Member& b) {
    return a.score > b.score;
}
bool ListOrders::SortFightPower_Down(const Member& a, const Member& b) {
    return a.fight_power > b.fight_power;
}
bool ListOrders::SortState_Down(const Member& a, const Member& b) {
    return LastSeen(a) > LastSeen(b);
}
bool ListOrders::SortJob_Down(const Member& a, const Member& b) {
    return std::tie(a.title, a.name) < std::tie(b.title, b.name);
}
bool ListOrders::SortName_Down(const Member& a, const Member& b) {
    return engine::Utf16Units(a.name) < engine::Utf16Units(b.name);
}

bool ListOrders::OrnamentSortUse(const PlayWithAdornVO& a, const PlayWithAdornVO& b) {
    return std::tie(a.ishave, a.is_new, a.id) > std::tie(b.ishave, b.is_new, b.id);
}

bool ListOrders::RoomSortState(const S2C_FriendVO& a, const S2C_FriendVO& b) {
    return RoomRank(a) > RoomRank(b);
}
bool ListOrders::RoomSortState(const Member& a, const Member& b) {
    return a.online > 0 && b.online <= 0;
}

}  // namespace game
