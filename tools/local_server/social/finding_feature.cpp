#include <algorithm>
#include <chrono>
#include <cmath>
#include <functional>
#include <iterator>
#include <map>
#include <numbers>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <tuple>
#include <utility>
#include <vector>

#include "engine/core/text.h"
#include "net/messages/friends.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/names.h"
#include "tools/local_server/people.h"
#include "tools/local_server/social/refusals.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/social/ties.h"

// Ways to find other players: by name, by what they have in common, and by where they are.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr size_t rows_of_a_page = 20;

// The ids of all other players.
std::vector<int32_t> Others(const Asked& asked) {
    std::vector<int32_t> others = Everybody(asked.players);
    std::erase(others, asked.player);
    return others;
}

template <class Item>
std::vector<Item> PageOfList(const std::vector<Item>& all, int32_t page) {
    const size_t first = std::min(static_cast<size_t>(std::max(page, 1) - 1) * rows_of_a_page, all.size());
    const size_t end = std::min(first + rows_of_a_page, all.size());
    return {all.begin() + static_cast<std::ptrdiff_t>(first), all.begin() + static_cast<std::ptrdiff_t>(end)};
}

// ---- by name

Messages FindByName(const Asked& asked, const C2S_SearchByUserName& wanted) {
    std::vector<int32_t> found;
    for (const int32_t id : Others(asked)) {
        const bool has_name = HasInName(asked.players.Find(id)->character.name, wanted.name);
        if (has_name || wanted.name == std::to_string(id)) found.push_back(id);
    }
    S2C_FriendList list{.all_page =
                            static_cast<int32_t>((found.size() + rows_of_a_page - 1) / rows_of_a_page)};
    for (const int32_t id : PageOfList(found, wanted.page)) list.friend_list.push_back(FriendOf(asked, id));
    return {Say(answer::SEARCH_BY_USER_NAME, list)};
}

// ---- by what they have in common

// A reason for recommending a player, as clients number them.
struct Reason {
    int32_t type = -1;
    int32_t number = 0;
};
Reason ReasonFor(const Asked& asked, const Ties& own, const S2C_SimplePannel& other) {
    enum Type : int32_t { rank = 1, level = 2, friends = 3, fan = 4 };
    constexpr int32_t near_levels = 5;
    if (IsIn(own.fans, other.session_id)) return {fan};
    const Ties his = asked.players.Find(other.session_id, ties);
    const auto common = std::ranges::count_if(his.friends, [&](int32_t id) { return IsIn(own.friends, id); });
    if (common > 0) return {friends, static_cast<int32_t>(common)};
    const S2C_SimplePannel self = PageOf(asked, asked.player);
    if (std::abs(self.level - other.level) <= near_levels) return {level};
    const auto rank_of = [](const S2C_SimplePannel& page) {
        return page.rank_level_info.rank_level_info.rank_level;
    };
    return rank_of(self) == rank_of(other) ? Reason{rank} : Reason();
}

// Recommends players who weren't recommended before. Those who are online and have about the same level come
// first.
struct ToldOf {
    std::map<int32_t, std::vector<int32_t>> players;
};
Messages Recommend(const Asked& asked) {
    constexpr size_t most = 12;
    const Ties own = asked.players.Find(asked.player, ties);
    const int32_t level = asked.Self().character.level;
    std::vector<int32_t>& told = asked.service.Remember<ToldOf>().players[asked.player];
    std::vector<std::tuple<bool, bool, int32_t, int32_t>> others;  // the last one is his id
    for (const int32_t id : Others(asked)) {
        if (IsIn(own.friends, id) || IsIn(own.blocked, id) || HasBlocked(asked.players, id, asked.player))
            continue;
        others.emplace_back(IsIn(told, id), PresenceOf(asked.service, id) == Presence::Offline,
                            std::abs(asked.players.Find(id)->character.level - level), id);
    }
    std::ranges::sort(others);
    // When almost all were recommended, it begins anew.
    if (told.size() + most >= others.size()) told.clear();
    others.resize(std::min(others.size(), most));
    S2C_RecommondFriends list;
    for (const auto& [is_told, is_away, levels_apart, id] : others) {
        const S2C_SimplePannel page = PageOf(asked, id);
        const Following his = FollowingOf(asked, id);
        const Reason reason = ReasonFor(asked, own, page);
        S2C_RecommondFriend player = Shown<S2C_RecommondFriend>(page);
        player.follow_count = his.followed;
        player.fans_count = his.fans;
        player.type = reason.type;
        player.arg = reason.number;
        player.cover = page.cover;
        player.online = static_cast<int32_t>(PresenceOf(asked.service, id));
        player.introduction = page.introduction;
        list.players.push_back(std::move(player));
        Put(told, id);
    }
    return {Say(answer::RECOMMOND_FRIENTS, list)};
}

// ---- by where they are

struct Place {
    double longitude = 0, latitude = 0;  // degrees
};
std::optional<Place> ReadPlace(const C2S_LocationHolder& told) {
    Place place;
    const bool is_place = engine::ParseNumber(told.lng, place.longitude) &&
                          engine::ParseNumber(told.lat, place.latitude) && std::abs(place.longitude) <= 180 &&
                          std::abs(place.latitude) <= 90;
    return is_place ? std::optional(place) : std::nullopt;
}
// Metres along the surface of the earth.
double Distance(const Place& a, const Place& b) {
    constexpr double earth = 6371000, degree = std::numbers::pi / 180;
    const double north = (a.latitude - b.latitude) * degree;
    const double east = (a.longitude - b.longitude) * degree;
    const double chord = std::pow(std::sin(north / 2), 2) + std::cos(a.latitude * degree) *
                                                                std::cos(b.latitude * degree) *
                                                                std::pow(std::sin(east / 2), 2);
    return 2 * earth * std::asin(std::min(1.0, std::sqrt(chord)));
}

// Where players are, as they have told. Kept until the server ends.
struct Whereabouts {
    std::map<int32_t, Place> places;
    std::set<int32_t> on_radar;
    std::map<int32_t, GameService::Clock::time_point> shakes;
    int32_t last_shaken = 0;  // sample player
};

struct Neighbour {
    int32_t id = 0;
    int32_t metres = 0;
};
// Players nearby, nearest first. Sample players are near everybody.
std::vector<Neighbour> Neighbours(const Asked& asked, const Place& here) {
    constexpr double far = 50000;
    std::vector<Neighbour> neighbours;
    for (const auto& [id, place] : asked.service.Remember<Whereabouts>().places) {
        const double metres = Distance(here, place);
        if (id == asked.player || metres > far || HasBlocked(asked.players, id, asked.player)) continue;
        neighbours.push_back({id, static_cast<int32_t>(metres)});
    }
    for (const Person& sample : People()) {
        constexpr int32_t nearest = 60, streets = 7;
        const int32_t street = sample.player.id * streets % static_cast<int32_t>(People().size());
        neighbours.push_back({sample.player.id, nearest + street * street * streets});
    }
    std::ranges::stable_sort(neighbours, std::less(), &Neighbour::metres);
    return neighbours;
}

Messages ListNeighbours(const Asked& asked, const C2S_LocationAndPage& wanted) {
    S2C_Nearbys list;
    if (const std::optional<Place> here = ReadPlace(wanted.location)) {
        asked.service.Remember<Whereabouts>().places[asked.player] = *here;
        for (const Neighbour& one : PageOfList(Neighbours(asked, *here), wanted.page)) {
            const S2C_SimplePannel page = PageOf(asked, one.id);
            list.players.push_back(Shown<S2C_Nearby>(page));
            list.players.back().introduction = page.introduction;
            list.players.back().distance = one.metres;
        }
    }
    return {Say(answer::PEOPLE_NEARBY, list)};
}

// ---- who looks for others right now

S2C_Radars SeenOnRadar(const Asked& asked) {
    constexpr int32_t reach = 3000;  // metres
    const Whereabouts& all = asked.service.Remember<Whereabouts>();
    S2C_Radars seen;
    for (const Neighbour& one : Neighbours(asked, all.places.at(asked.player))) {
        const bool looks = IsSample(one.id) ? PresenceOf(asked.service, one.id) == Presence::Online
                                            : all.on_radar.contains(one.id) && asked.service.IsOnline(one.id);
        if (!looks || one.metres > reach) continue;
        const S2C_SimplePannel page = PageOf(asked, one.id);
        seen.radars.push_back(Shown<S2C_Radar>(page));
        seen.radars.back().followed = page.followed;
        seen.radars.back().distance = one.metres;
    }
    return seen;
}
Messages EnterRadar(const Asked& asked, const C2S_LocationHolder& wanted) {
    const std::optional<Place> here = ReadPlace(wanted);
    if (!here) return {Say(answer::RADAR_FIND_FRIEND, {})};
    Whereabouts& all = asked.service.Remember<Whereabouts>();
    all.places[asked.player] = *here;
    all.on_radar.insert(asked.player);
    for (const int32_t other : all.on_radar) {
        if (other != asked.player)
            asked.service.Tell(other, Say(answer::RADAR_FIND_FRIEND, SeenOnRadar(asked.service.For(other))));
    }
    return {Say(answer::RADAR_FIND_FRIEND, SeenOnRadar(asked))};
}
Messages LeaveRadar(const Asked& asked) {
    std::set<int32_t>& on_radar = asked.service.Remember<Whereabouts>().on_radar;
    if (on_radar.erase(asked.player) == 0) return {};
    for (const int32_t other : on_radar)
        asked.service.Tell(other, Say(answer::RADAR_CANCEL, {.session_id = asked.player}));
    return {};
}

Said TellOfShake(const Asked& asked, const Neighbour& other) {
    const S2C_SimplePannel page = PageOf(asked, other.id);
    S2C_ShakeFriend player = Shown<S2C_ShakeFriend>(page);
    player.distance = other.metres;
    player.followed = page.followed;
    return Say(answer::SHAKE_FIND_FRIEND, player);
}
// Finds somebody who has shaken his device a moment ago, or else another sample player each time.
Messages Shake(const Asked& asked, const C2S_LocationHolder& wanted) {
    constexpr std::chrono::seconds moment(5);
    const auto nobody = [] { return Messages{Refuse(answer::SHAKE_FIND_FRIEND_ERROR, refused::NobodyNear)}; };
    const std::optional<Place> here = ReadPlace(wanted);
    if (!here) return nobody();
    Whereabouts& all = asked.service.Remember<Whereabouts>();
    all.places[asked.player] = *here;
    std::vector<Neighbour> samples;
    for (const Neighbour& one : Neighbours(asked, *here)) {
        const auto shake = all.shakes.find(one.id);
        if (shake != all.shakes.end() && asked.service.Now() - shake->second <= moment) {
            all.shakes.erase(shake);
            asked.service.Tell(one.id, TellOfShake(asked.service.For(one.id), {asked.player, one.metres}));
            return {TellOfShake(asked, one)};
        }
        if (IsSample(one.id) && PresenceOf(asked.service, one.id) == Presence::Online) samples.push_back(one);
    }
    all.shakes[asked.player] = asked.service.Now();
    if (samples.empty()) return nobody();
    const auto last = std::ranges::find(samples, all.last_shaken, &Neighbour::id);
    const Neighbour next =
        last == samples.end() || std::next(last) == samples.end() ? samples.front() : *std::next(last);
    all.last_shaken = next.id;
    return {TellOfShake(asked, next)};
}

// ---- the place that he shows

Messages ListPlaces(const Asked&, const C2S_LocationAndPage& wanted) {
    constexpr std::string_view names[] = {"老码头", "灯塔广场", "雾中茶馆", "梧桐街", "河湾公园",
                                          "钟楼",   "南门书店", "星光影院", "铁匠巷", "海风路"};
    S2C_AroundAddresses list;
    if (wanted.page <= 1 && ReadPlace(wanted.location)) {
        int32_t metres = 80;
        for (const std::string_view name : names) {
            list.addresses.push_back(
                {.address = std::string(name), .description = engine::Concat(metres, " 米")});
            metres += 130;
        }
    }
    return {Say(answer::GET_AROUND_ADDRESSES, list)};
}
Messages KeepPlace(const Asked& asked, const D2D_StringHolder& wanted) {
    constexpr size_t longest = 100;  // bytes
    if (wanted.str.size() > longest) return {Refuse(answer::SET_ADDRESS_ERROR, refused::TextTooLong)};
    asked.players.Change(asked.player, ties, [&](Ties& own, Player&) { own.address = wanted.str; });
    return {Say(answer::SET_ADDRESS)};
}

constexpr ServerAnswer finding_answers[] = {
    On<ask::SEARCH_BY_USER_NAME, FindByName>(),  On<ask::RECOMMOND_FRIENTS, Recommend>(),
    On<ask::PEOPLE_NEARBY, ListNeighbours>(),    On<ask::RADAR_FIND_FRIEND, EnterRadar>(),
    On<ask::RADAR_CANCEL, LeaveRadar>(),         On<ask::SHAKE_FIND_FRIEND, Shake>(),
    On<ask::GET_AROUND_ADDRESSES, ListPlaces>(), On<ask::SET_ADDRESS, KeepPlace>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature finding{.answers = finding_answers};
}  // namespace server_features

}  // namespace game
