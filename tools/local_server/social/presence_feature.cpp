#include <algorithm>
#include <chrono>
#include <iterator>
#include <map>
#include <set>
#include <utility>
#include <vector>

#include "net/messages/presence.h"
#include "net/messages/shared_records.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/guilds/guilds.h"
#include "tools/local_server/social/presence.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/social/ties.h"

// What players are doing, as their clients report it too, and who hears of it.
namespace game {

namespace {

void NoteOwnBattle(const Asked& asked, bool fights) {
    auto& fighters = asked.service.Remember<OwnBattles>().fighters;
    const bool has_changed = fights ? fighters.insert(asked.player).second : fighters.erase(asked.player) > 0;
    if (!has_changed) return;
    // Those who wait in his room see why it doesn't begin.
    RoomService& rooms = asked.service.rooms;
    if (const Room* room = rooms.Of(asked.player)) rooms.TellAll(*room, asked.player);
}

Messages TakeOwnBattle(const Asked& asked, const C2S_BoolHolder& fights) {
    NoteOwnBattle(asked, fights.bool_value);
    return {};
}
// At the login, as players can't return to such a battle.
Messages EndOwnBattle(const Asked& asked) {
    NoteOwnBattle(asked, false);
    return {};
}

// Who others have last seen here.
struct LastSeen {
    std::map<int32_t, Presence> players;
    GameService::Clock::time_point next;
    std::set<int32_t> to_tell;  // soon: their friends have come or gone
};

// Friends and mates see at once who comes and goes, and who begins or ends a battle.
void TellWhoComesAndGoes(GameService& service) {
    constexpr std::chrono::seconds pause(2);
    auto& last = service.Remember<LastSeen>();
    if (service.Now() < last.next) return;
    last.next = service.Now() + pause;
    std::map<int32_t, Presence> there;
    for (const int32_t player : service.Online()) {
        const Presence presence = PresenceOf(service, player);
        if (presence != Presence::Offline) there[player] = presence;  // or he hides it
    }
    std::vector<std::pair<int32_t, Presence>> changed;
    std::set_symmetric_difference(there.begin(), there.end(), last.players.begin(), last.players.end(),
                                  std::back_inserter(changed));
    last.players = std::move(there);
    if (changed.empty()) return;

    std::map<int32_t, std::set<int32_t>> mates;  // by guild
    const Players& players = service.For(changed.front().first).players;
    const auto all = players.See(guilds);
    for (const auto& [player, presence] : changed) {
        const auto own = players.See(player, ties);
        for (const int32_t one : own->friends) {
            if (!service.IsOnline(one) || !last.to_tell.insert(one).second) continue;
            service.DoSoon([&service, &last, one] {
                last.to_tell.erase(one);
                service.Tell(one, TellFriends(service.For(one)).front());
            });
        }
        const GuildRecord* guild = all->Of(player);
        if (!guild) continue;
        for (const GuildSeat& seat : guild->seats) {
            if (seat.player != player && service.IsOnline(seat.player))
                mates[guild->info.guild_id].insert(seat.player);
        }
    }
    for (const auto& [guild, members] : mates) {
        service.DoSoon([&service, members = members] {
            const Said list = ListMembers(service.For(*members.begin())).front();
            for (const int32_t one : members) service.Tell(one, list);
        });
    }
}

constexpr ServerAnswer presence_answers[] = {On<C2S_MESSAGE_TYPE::OWN_BATTLE, TakeOwnBattle>()};

}  // namespace

namespace server_features {
extern const ServerFeature presence{
    .answers = presence_answers, .after_login = EndOwnBattle, .tick = TellWhoComesAndGoes};
}

}  // namespace game
