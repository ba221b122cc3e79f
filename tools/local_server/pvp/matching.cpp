#include "tools/local_server/pvp/matching.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <utility>

#include "base/utils.h"
#include "config/managers/lookup.h"
#include "config/records/mode_campaigns.h"
#include "net/messages/pvp.h"
#include "tools/local_server/people.h"
#include "tools/local_server/preparation/preparation.h"
#include "tools/local_server/pvp/ladder.h"
#include "tools/local_server/rooms/room_answers.h"
#include "tools/local_server/social/presence.h"
#include "tools/local_server/social/social.h"

namespace game {

namespace answer = S2C_MESSAGE_TYPE;
using std::chrono::duration_cast, std::chrono::milliseconds, std::chrono::seconds;
using std::chrono_literals::operator""ms;

namespace {

bool IsRobot(int32_t player) {
    return FindPerson(player) != nullptr;
}

std::vector<int32_t> MembersOf(const Room& room) {
    std::vector<int32_t> members;
    for (const RoomMember& member : room.members) members.push_back(member.player);
    return members;
}
// Nobody sees an offer in a battle of his own.
bool CanAnswer(GameService& service, int32_t player) {
    return service.IsOnline(player) && !service.Remember<OwnBattles>().fighters.contains(player);
}
bool CanFight(GameService& service, const Room& room) {
    return !room.HasBattle() && std::ranges::all_of(room.members, [&](const RoomMember& member) {
        return member.CanBegin() && (member.is_company || CanAnswer(service, member.player));
    });
}
// The room with this id; null if its members have changed or can't fight any more.
const Room* RoomOf(GameService& service, int32_t id, const std::vector<int32_t>& members) {
    const auto room = service.rooms.All().find(id);
    const bool is_same = room != service.rooms.All().end() && MembersOf(room->second) == members;
    return is_same && CanFight(service, room->second) ? &room->second : nullptr;
}

void TellMembersOf(GameService& service, int32_t id) {
    const auto room = service.rooms.All().find(id);
    if (room != service.rooms.All().end()) service.rooms.TellAll(room->second);
}

}  // namespace

bool Matching::Match::Has(int32_t player) const {
    return std::ranges::count(sites, player) > 0;
}

struct Matching::Sides {
    explicit Sides(int32_t size) : free{size, size} {}

    void Take(const Seeker& seeker) {
        const auto count = static_cast<int32_t>(seeker.members.size());
        for (size_t side = 0; side < 2; ++side) {
            if (free[side] < count) continue;
            free[side] -= count;
            players[side].insert(players[side].end(), seeker.members.begin(), seeker.members.end());
            return seekers.push_back(seeker);
        }
    }
    bool AreFull() const { return free[0] + free[1] == 0; }

    int32_t free[2];
    std::vector<int32_t> players[2];
    std::vector<Seeker> seekers;
};

bool Matching::Search(GameService& service, const Room& room) {
    if (!CanFight(service, room)) return false;
    if (IsSearching(room.id)) return true;
    int32_t rank = 0;
    for (const RoomMember& member : room.members)
        rank = std::max(rank, RankOf(service.For(member.player), room.mode).rank_level);
    seekers_.push_back({room.id, room.mode, MembersOf(room), rank, service.Now()});
    TellMembersOf(service, room.id);
    return true;
}

void Matching::Cancel(GameService& service, int32_t player) {
    const Room* room = service.rooms.Of(player);
    if (!room) return;
    std::erase_if(seekers_, [room](const Seeker& seeker) { return seeker.room == room->id; });
    if (const size_t match = MatchOf(player); match < matches_.size()) return Break(service, match, room->id);
    service.rooms.TellAll(*room);
}

bool Matching::IsSearching(int32_t room) const {
    const auto is_room = [room](const Seeker& seeker) { return seeker.room == room; };
    return std::ranges::any_of(seekers_, is_room) || std::ranges::any_of(matches_, [&](const Match& match) {
               return std::ranges::any_of(match.seekers, is_room);
           });
}

size_t Matching::MatchOf(int32_t player) const {
    const auto match = std::ranges::find_if(matches_, [player](const Match& one) { return one.Has(player); });
    return static_cast<size_t>(match - matches_.begin());
}

void Matching::Tick(GameService& service) {
    constexpr auto pause = 250ms;
    const auto is_there = [&](const Seeker& seeker) {
        return RoomOf(service, seeker.room, seeker.members) != nullptr;
    };
    std::vector<int32_t> changed;
    std::erase_if(seekers_, [&](const Seeker& seeker) {
        if (!is_there(seeker)) changed.push_back(seeker.room);
        return !is_there(seeker);
    });
    for (const int32_t room : changed) TellMembersOf(service, room);
    for (size_t place = matches_.size(); place-- > 0;) {
        const Match& match = matches_[place];
        if (service.Now() >= match.until || !std::ranges::all_of(match.seekers, is_there))
            Break(service, place);
    }
    if (service.Now() < looks_at_) return;
    looks_at_ = service.Now() + pause;
    while (FindMatch(service)) {
    }
}

// Looks for opponents. The longer somebody has waited, the more their ranks may differ.
bool Matching::FindMatch(GameService& service) {
    constexpr seconds patience(10), for_a_rank(3);
    const auto waited = [&](const Seeker& seeker) {
        return (service.Now() - seeker.since) * std::max<int32_t>(service.rooms.relay.speed, 1);
    };
    for (const Seeker& first : seekers_) {
        const auto distance = [&](const Seeker& other) { return std::abs(other.rank - first.rank); };
        std::vector<const Seeker*> others;
        for (const Seeker& other : seekers_) {
            const auto longest = std::max(waited(first), waited(other));
            const bool is_like = distance(other) <= 1 + longest / for_a_rank;
            if (&other != &first && other.mode == first.mode && is_like) others.push_back(&other);
        }
        std::ranges::stable_sort(others, {}, [&](const Seeker* other) { return distance(*other); });
        Sides sides(SizeOfSide(first.mode));
        sides.Take(first);
        for (const Seeker* other : others) sides.Take(*other);
        if (!sides.AreFull() && waited(first) < patience) continue;
        Offer(service, sides, first.mode);
        return true;
    }
    return false;
}

// A sample player of about the same level, if possible one who is neither busy nor anybody's friend.
int32_t Matching::RobotFor(GameService& service, const Sides& sides,
                           const std::vector<int32_t>& taken) const {
    constexpr int32_t twins = 100;  // who has his face looks like himself
    const auto is_friend = [&](int32_t id) {
        const auto knows = [&](int32_t player) { return AreFriends(service.For(player), id); };
        return std::ranges::any_of(sides.players[0], knows) || std::ranges::any_of(sides.players[1], knows);
    };
    const S2C_UserInfo self = service.For(sides.players[0].at(0)).Self().character;
    int32_t nearest = 0, least = 0;
    for (const bool may_be_busy : {false, true}) {
        for (const Person& person : People()) {
            const int32_t id = person.player.id;
            const bool is_busy = service.rooms.Of(id) || MatchOf(id) < matches_.size();
            if (Has(taken, id) || (is_busy && !may_be_busy)) continue;
            // A part that depends on the seed, so that it's somebody else each time.
            const S2C_UserInfo& face = person.player.character;
            const int32_t distance = std::abs(face.level - self.level) +
                                     (id * 7 + service.seed % 12 * 5) % 12 +
                                     (face.image == self.image || is_friend(id) ? twins : 0);
            if (nearest == 0 || distance < least) {
                nearest = id;
                least = distance;
            }
        }
        if (nearest != 0) break;
    }
    return nearest;
}

void Matching::Offer(GameService& service, const Sides& sides, GameMode mode) {
    const int32_t patience = service.tables.Get<PVPLevelCampaignConfigVO>().match_confirm_cd;
    Match match{.seekers = sides.seekers, .until = service.Now() + seconds(patience)};
    for (const bool is_red : {false, true}) {
        match.sites.insert(match.sites.end(), sides.players[is_red].begin(), sides.players[is_red].end());
        for (int32_t seat = 0; seat < sides.free[is_red]; ++seat) {
            std::vector<int32_t> taken = match.sites;
            taken.insert(taken.end(), sides.players[1].begin(), sides.players[1].end());
            match.sites.push_back(RobotFor(service, sides, taken));
        }
    }
    std::erase_if(seekers_, [&](const Seeker& seeker) {
        return std::ranges::count(sides.seekers, seeker.room, &Seeker::room) > 0;
    });

    S2C_MatchSuccess told{.is_rank = IsRanked(mode),
                          .match_end_time = tolvi::Utils::GetCurrentMillisecond() + patience * 1000};
    for (size_t seat = 0; seat < match.sites.size(); ++seat) {
        const Asked who = service.For(match.sites[seat]);
        const Player player = who.Self();
        told.players.push_back({.session_id = IsRobot(player.id) ? -player.id : player.id,
                                .name = player.character.name,
                                .pet = {.pet_id = PresetInUse(who, mode, PRESET_TYPE::PET_SKIN)},
                                .ornament_map = WornWithCard(who),
                                .is_blue_team = seat < match.sites.size() / 2,
                                .image = player.character.image,
                                .rank_level_info = RankOf(who, mode),
                                .peerage_info = player.ShownPeerage()});
    }
    for (const int32_t player : match.sites) service.Tell(player, Say(answer::PVP_MATCH_SUCCESS, told));
    matches_.push_back(std::move(match));
}

void Matching::Confirm(GameService& service, int32_t player) {
    const size_t place = MatchOf(player);
    if (place == matches_.size()) return;
    Match& match = matches_[place];
    match.confirmed.insert(player);
    const S2C_ConfirmedPlayers told{.session_ids = {match.confirmed.begin(), match.confirmed.end()}};
    for (const int32_t other : match.sites) service.Tell(other, Say(answer::PVP_CONFIRMED_PLAYERS, told));
    const auto agrees = [&](int32_t other) { return IsRobot(other) || match.confirmed.contains(other); };
    if (!std::ranges::all_of(match.sites, agrees)) return;
    const bool is_whole = std::ranges::all_of(match.seekers, [&](const Seeker& seeker) {
        return RoomOf(service, seeker.room, seeker.members) != nullptr;
    });
    if (!is_whole) return Break(service, place);
    std::vector<int32_t> rooms;
    for (const Seeker& seeker : match.seekers) rooms.push_back(seeker.room);
    std::vector<int32_t> sites = std::move(match.sites);
    matches_.erase(matches_.begin() + static_cast<std::ptrdiff_t>(place));
    service.rooms.StartTogether(rooms, std::move(sites));
}

void Matching::Break(GameService& service, size_t place, int32_t refusing_room) {
    const Match match = std::move(matches_[place]);
    matches_.erase(matches_.begin() + static_cast<std::ptrdiff_t>(place));
    const bool is_late = service.Now() >= match.until;
    for (const int32_t player : match.sites) service.Tell(player, Say(answer::PVP_CONFIRM_FAILED));
    for (const Seeker& seeker : match.seekers) {
        const bool has_agreed = std::ranges::all_of(seeker.members, [&](int32_t player) {
            return IsRobot(player) || match.confirmed.contains(player);
        });
        const bool goes_on = seeker.room != refusing_room && (has_agreed || !is_late) &&
                             RoomOf(service, seeker.room, seeker.members);
        if (goes_on)
            seekers_.insert(std::ranges::upper_bound(seekers_, seeker.since, {}, &Seeker::since), seeker);
        TellMembersOf(service, seeker.room);
    }
}

}  // namespace game
