#include <chrono>

#include "tools/local_server/calendar.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/people.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/social/ties.h"

namespace game {

namespace {

// Whether a sample player follows this player. More of them follow players of higher levels; the result is
// always the same.
bool Follows(const Player& fan, const Player& player) {
    return fan.id != player.id && (fan.id * 7 + player.id * 13) % 60 <= player.character.level;
}

// Made-up visitors of the last two days. The asking player is the latest one.
std::vector<Visit> VisitsOf(const Asked& asked, int32_t player) {
    using std::chrono::hours, std::chrono::minutes, std::chrono::seconds, std::chrono::milliseconds;
    const auto now = std::chrono::floor<seconds>(std::chrono::system_clock::now().time_since_epoch());
    std::vector<Visit> visits;
    const auto add = [&](int32_t guest, seconds ago) {
        visits.push_back({.player = guest,
                          .time = milliseconds(now - ago).count(),
                          .day = Calendar::DayOf((now - ago).count())});
    };
    int32_t ago = 48;  // hours
    for (const Person& person : People()) {
        const int32_t guest = person.player.id;
        if (guest == player || (guest * 5 + player * 3) % 7 >= 3) continue;
        ago = ago * 3 / 4;
        add(guest, hours(ago) + minutes(person.minutes_away % 50));
    }
    add(asked.player, {});
    return visits;
}

}  // namespace

Ties TiesOf(const Asked& asked, int32_t player) {
    const Person* sample = FindPerson(player);
    if (!sample) return asked.players.Find(player, ties);
    Ties his;
    for (const Person& other : People()) {
        if (Follows(other.player, sample->player)) his.fans.push_back(other.player.id);
        if (Follows(sample->player, other.player)) his.followed.push_back(other.player.id);
    }
    if (IsIn(asked.players.Find(asked.player, ties).followed, player)) his.fans.push_back(asked.player);
    his.visits = VisitsOf(asked, player);
    return his;
}

}  // namespace game
