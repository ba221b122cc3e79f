#include "tools/local_server/rooms/company.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "tools/local_server/people.h"
#include "tools/local_server/rooms/rooms.h"

namespace game::Company {

namespace {

using std::chrono_literals::operator""s;

constexpr auto first_comes = 10s, next_comes = 3s;
// Shorter than a minute, after which clients remove a leader who doesn't start although his room is full.
constexpr auto stay = 50s;

void Free(Room& room, int32_t player) {
    std::erase_if(room.members, [player](const RoomMember& member) { return member.player == player; });
    std::ranges::replace(room.sites, player, 0);
}

bool IsFree(const std::map<int32_t, Room>& all, int32_t player) {
    return std::ranges::none_of(all, [player](const auto& room) { return room.second.Find(player); });
}

// A sample player who is in no room and wasn't put out of this one, and online if possible; 0 if there is
// none.
int32_t Visitor(const std::map<int32_t, Room>& all, const Room& room) {
    constexpr size_t faces = 5;  // the first ones lend them to robots
    for (const bool is_in_game : {true, false}) {
        std::vector<int32_t> free;
        for (const Person& person : People().subspan(faces)) {
            const int32_t player = person.player.id;
            if ((person.minutes_away == 0) == is_in_game && IsFree(all, player) &&
                !room.put_out.contains(player))
                free.push_back(player);
        }
        if (!free.empty()) return free[static_cast<size_t>(room.visits) % free.size()];
    }
    return 0;
}

}  // namespace

std::chrono::seconds ComesAfter(const Room& room) {
    return room.sites.size() == 2 ? player_comes : first_comes;
}

bool Pass(Room& room, const std::map<int32_t, Room>& all, std::chrono::steady_clock::time_point now) {
    const bool somebody_waits = std::ranges::any_of(room.members, [](const RoomMember& member) {
        return !member.is_company && member.stage == RoomMember::Stage::Waiting;
    });
    if (room.HasBattle() || !somebody_waits) {
        Rest(room, now);
        return false;
    }
    const auto tired = std::ranges::find_if(room.members, [now](const RoomMember& member) {
        return member.is_company && member.stays_until <= now;
    });
    if (tired != room.members.end()) {
        Free(room, tired->player);
        room.next_visit = now + ComesAfter(room);
        return true;
    }
    const auto seat = std::ranges::find(room.sites, 0);
    if (now < room.next_visit || seat == room.sites.end()) return false;
    const int32_t invited = std::exchange(room.invited, 0);
    room.next_visit = now + next_comes;
    int32_t visitor = invited != 0 && IsFree(all, invited) ? invited : 0;
    if (visitor == 0 && room.password.empty() && !room.kind->is_private) {
        visitor = Visitor(all, room);
        ++room.visits;
    }
    if (visitor == 0) return false;
    *seat = visitor;
    room.members.push_back(
        {.player = visitor, .is_ready = true, .is_company = true, .stays_until = now + stay});
    return true;
}

void Rest(Room& room, std::chrono::steady_clock::time_point now) {
    auto until = now + stay;
    for (RoomMember& member : room.members) {
        if (member.is_company) member.stays_until = until += next_comes;
    }
    room.next_visit = now + ComesAfter(room);
}

bool Invite(Room& room, int32_t player, std::chrono::steady_clock::time_point now) {
    if (!room.kind->has_company || std::ranges::count(room.sites, 0) == 0) return false;
    room.invited = player;
    room.next_visit = now;
    return true;
}

bool MakePlace(Room& room) {
    const auto latest = std::ranges::find_if(room.members.rbegin(), room.members.rend(),
                                             [](const RoomMember& member) { return member.is_company; });
    if (latest == room.members.rend()) return false;
    Free(room, latest->player);
    return true;
}

}  // namespace game::Company
