#include <algorithm>
#include <functional>
#include <map>
#include <string>
#include <tuple>
#include <utility>
#include <vector>

#include "net/messages/honours.h"
#include "net/messages/pvp.h"
#include "tools/local_server/people.h"
#include "tools/local_server/pvp/ladder.h"
#include "tools/local_server/ranks/best_runs.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/social/ties.h"

// Who duels best, who has the most honour, and the strongest guilds.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

constexpr int32_t this_server = 1;

// Everybody who is known here, as the asker sees him.
template <class Place>
std::vector<Place> Everybody(const Asked& asked,
                             const std::function<void(const S2C_SimplePannel&, Place&)>& show) {
    std::vector<int32_t> ids = asked.players.Ids();
    for (const Person& person : People()) ids.push_back(person.player.id);
    std::vector<Place> places;
    for (const int32_t id : ids) {
        const S2C_SimplePannel page = PageOf(asked, id);
        Place& place = places.emplace_back(Shown<Place>(page));
        place.cover = page.cover;
        place.server_id = this_server;
        show(page, place);
    }
    return places;
}

// Without those who have never fought in this arena.
std::vector<S2C_PVPRankPlayerInfo> Duellists(const Asked& asked, int32_t arena) {
    constexpr int32_t none = -1;
    const GameMode mode = arena == 1 ? GameMode::pvp_fair : GameMode::pvp_1v1_rank;
    const auto show = [&](const S2C_SimplePannel& page, S2C_PVPRankPlayerInfo& place) {
        const int32_t player = page.session_id;
        const bool has_fought =
            IsSample(player) || asked.players.Find(player, ladders[ArenaOf(mode)]).season != 0;
        place.rank_level_info =
            has_fought ? RankOf(asked.service.For(player), mode) : S2C_PVPRankLevelInfo{.rank_level = none};
    };
    std::vector<S2C_PVPRankPlayerInfo> places = Everybody<S2C_PVPRankPlayerInfo>(asked, show);
    std::erase_if(places,
                  [](const S2C_PVPRankPlayerInfo& place) { return place.rank_level_info.rank_level < 0; });
    std::ranges::stable_sort(places, std::greater(), [](const S2C_PVPRankPlayerInfo& place) {
        return std::tuple(place.rank_level_info.rank_level, place.rank_level_info.rank_star);
    });
    return places;
}

Messages TellDuellists(const Asked& asked, const C2S_PvpGetRankList& wanted) {
    constexpr int32_t of_friends = 0;
    std::vector<S2C_PVPRankPlayerInfo> places = Duellists(asked, wanted.arena_type);
    if (wanted.type == of_friends) {
        const Ties own = asked.players.Find(asked.player, ties);
        std::erase_if(places, [&](const S2C_PVPRankPlayerInfo& place) {
            return place.session_id != asked.player && !IsIn(own.friends, place.session_id);
        });
    }
    return {Say(answer::PVP_GET_RANK_LIST, RankListOf<S2C_PVPRankListInfo>(std::move(places), asked.player))};
}
// There is no other server.
Messages TellAllDuellists(const Asked& asked, const C2S_IntHolder& arena) {
    return {Say(answer::PVP_GET_ALL_RANK_LIST,
                RankListOf<S2C_PVPRankListInfo>(Duellists(asked, arena.int_value), asked.player))};
}

Messages TellHonoured(const Asked& asked) {
    constexpr size_t most = 100;
    S2C_HonorRankListInfo list{.rank_list = Everybody<S2C_HonorRankPlayerInfo>(
                                   asked, [](const S2C_SimplePannel& page, S2C_HonorRankPlayerInfo& place) {
                                       place.rank_point = static_cast<int32_t>(page.achievement);
                                   })};
    std::erase_if(list.rank_list, [](const S2C_HonorRankPlayerInfo& place) { return place.rank_point == 0; });
    std::ranges::stable_sort(list.rank_list, std::greater(), &S2C_HonorRankPlayerInfo::rank_point);
    const int32_t own = RankOf(list.rank_list, asked.player);
    if (own > 0) list.self_info = list.rank_list[static_cast<size_t>(own) - 1];
    if (list.rank_list.size() > most) list.rank_list.resize(most);
    return {Say(answer::HONOR_RANK_LIST, list)};
}

// Those of the sample players.
std::vector<S2C_GuildSimpleInfo> Guilds() {
    constexpr int32_t first_id = 10'237, most_members = 50, levels_of_leader = 5;
    std::map<std::string, S2C_GuildSimpleInfo> guilds;
    for (const Person& person : People()) {
        if (person.guild.empty()) continue;
        S2C_GuildSimpleInfo& guild = guilds[person.guild];
        const int32_t level = person.player.character.level;
        if (guild.guild_id == 0) {
            guild = {.guild_id = first_id + static_cast<int32_t>(guilds.size()),
                     .guild_name = person.guild,
                     .guild_declare = person.player.character.introduction,
                     .icon = "guild/flag",
                     .level = level / levels_of_leader,
                     .leader_name = person.player.character.name,
                     .join_condition = static_cast<int32_t>(guilds.size()),
                     .max_member_count = most_members};
        }
        ++guild.member_count;
        guild.fight_power += int64_t{level} * level * 130;
    }
    std::vector<S2C_GuildSimpleInfo> places;
    for (auto& [name, guild] : guilds) places.push_back(std::move(guild));
    std::ranges::stable_sort(places, std::greater(), &S2C_GuildSimpleInfo::fight_power);
    return places;
}

Messages TellGuilds(const Asked&, const C2S_IntHolder& page) {
    constexpr int64_t of_page = 20;
    const std::vector<S2C_GuildSimpleInfo> guilds = Guilds();
    S2C_GuildRankList list{.total_count = static_cast<int32_t>(guilds.size())};
    const int64_t first = (int64_t{std::max(page.int_value, 1)} - 1) * of_page;
    for (int64_t place = first; place < std::min(first + of_page, std::ssize(guilds)); ++place)
        list.guild_infos.push_back(guilds[static_cast<size_t>(place)]);
    return {Say(answer::RANK_GUILD_PVP, list)};
}

constexpr ServerAnswer answers[] = {
    On<ask::PVP_GET_RANK_LIST, TellDuellists>(),
    On<ask::PVP_GET_ALL_RANK_LIST, TellAllDuellists>(),
    On<ask::HONOR_RANK_LIST, TellHonoured>(),
    On<ask::RANK_GUILD_PVP, TellGuilds>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature player_ranks{.answers = answers};
}

}  // namespace game
