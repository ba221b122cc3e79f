#include <algorithm>
#include <functional>
#include <tuple>
#include <utility>
#include <vector>

#include "net/messages/honours.h"
#include "net/messages/pvp.h"
#include "tools/local_server/people.h"
#include "tools/local_server/pvp/ladder.h"
#include "tools/local_server/ranks/best_runs.h"
#include "tools/local_server/ranks/boards.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/social/ties.h"

// Rankings of players, by duels and by achievements.
namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// All players, as the asking one sees them.
template <class Place>
std::vector<Place> PlacesOfAll(const Asked& asked,
                               const std::function<void(const S2C_SimplePannel&, Place&)>& show) {
    std::vector<Place> places;
    for (const int32_t id : Everybody(asked.players)) {
        const S2C_SimplePannel page = PageOf(asked, id);
        Place& place = places.emplace_back(Shown<Place>(page));
        place.cover = page.cover;
        show(page, place);
    }
    return places;
}

std::vector<S2C_PVPRankPlayerInfo> CollectDuellists(const Asked& asked, int32_t arena) {
    constexpr int32_t none = -1;
    const GameMode mode = arena == 1 ? GameMode::pvp_fair : GameMode::pvp_1v1_rank;
    const auto show = [&](const S2C_SimplePannel& page, S2C_PVPRankPlayerInfo& place) {
        const int32_t player = page.session_id;
        const bool has_fought =
            IsSample(player) || asked.players.See(player, ladders[ArenaOf(mode)])->season != 0;
        place.rank_level_info =
            has_fought ? RankOf(asked.service.For(player), mode) : S2C_PVPRankLevelInfo{.rank_level = none};
    };
    std::vector<S2C_PVPRankPlayerInfo> places = PlacesOfAll<S2C_PVPRankPlayerInfo>(asked, show);
    std::erase_if(places,
                  [](const S2C_PVPRankPlayerInfo& place) { return place.rank_level_info.rank_level < 0; });
    std::ranges::stable_sort(places, std::greater(), [](const S2C_PVPRankPlayerInfo& place) {
        return std::tuple(place.rank_level_info.rank_level, place.rank_level_info.rank_star);
    });
    return places;
}

// Players who have fought in this arena.
const std::vector<S2C_PVPRankPlayerInfo>& Duellists(const Asked& asked, int32_t arena) {
    return Boards<S2C_PVPRankPlayerInfo>::Get(asked, {arena}, [&] { return CollectDuellists(asked, arena); });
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
    return {Say(answer::PVP_GET_RANK_LIST, RankListOf<S2C_PVPRankListInfo>(places, asked.player))};
}
// The ranking of all servers is the same, as there's only this one.
Messages TellAllDuellists(const Asked& asked, const C2S_IntHolder& arena) {
    return {Say(answer::PVP_GET_ALL_RANK_LIST,
                RankListOf<S2C_PVPRankListInfo>(Duellists(asked, arena.int_value), asked.player))};
}

Messages TellHonoured(const Asked& asked) {
    const auto collect = [&] {
        auto places = PlacesOfAll<S2C_HonorRankPlayerInfo>(
            asked, [](const S2C_SimplePannel& page, S2C_HonorRankPlayerInfo& place) {
                place.rank_point = static_cast<int32_t>(page.achievement);
            });
        std::erase_if(places, [](const S2C_HonorRankPlayerInfo& place) { return place.rank_point == 0; });
        std::ranges::stable_sort(places, std::greater(), &S2C_HonorRankPlayerInfo::rank_point);
        return places;
    };
    const auto& places = Boards<S2C_HonorRankPlayerInfo>::Get(asked, {}, collect);
    return {Say(answer::HONOR_RANK_LIST, RankListOf<S2C_HonorRankListInfo>(places, asked.player))};
}

constexpr ServerAnswer player_rank_answers[] = {
    On<ask::PVP_GET_RANK_LIST, TellDuellists>(),
    On<ask::PVP_GET_ALL_RANK_LIST, TellAllDuellists>(),
    On<ask::HONOR_RANK_LIST, TellHonoured>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature player_ranks{.answers = player_rank_answers};
}

}  // namespace game
