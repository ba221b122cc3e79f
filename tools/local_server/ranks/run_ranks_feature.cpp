#include "net/messages/endless.h"
#include "net/messages/gve.h"
#include "tools/local_server/ranks/best_runs.h"

// Rankings of the battles that players fight side by side.
namespace game {

namespace {

using Run = S2C_GVERankPlayerInfo;
namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// All requests number them in this way: 1 is alone, 2 is with others.
WithWhom CompanyOf(int32_t type) {
    return type == 1 ? WithWhom::Alone : type == 2 ? WithWhom::Several : WithWhom::Any;
}

Messages TellGveRanks(const Asked& asked, const C2S_GameRank& wanted) {
    return {Say(answer::GVE_RANK_LIST,
                RankListOf<S2C_GVERankListInfo>(
                    RunsOf(asked, GameMode::gve, wanted.chapter, CompanyOf(wanted.type)), asked.player))};
}
Messages TellRanksOfAll(const Asked& asked) {
    return {Say(answer::GVE_RANK_LEVEL_LIST,
                RankListOf<S2C_GVERankListInfo>(RunsOf(asked, GameMode::gve, every_level, WithWhom::Any),
                                                asked.player))};
}
// The list of this server and that of all servers are the same.
template <auto reply>
Messages TellRanksOfAbyss(const Asked& asked, const C2S_GameEndlessRank& wanted) {
    return {Say(reply, RankListOf<S2C_GVERankListInfo>(RunsOf(asked, GameMode::endless, wanted.chapter,
                                                              CompanyOf(wanted.type), wanted.key_id),
                                                       asked.player))};
}

// The first three places and the player's own.
Messages TellFirst(const Asked& asked, const C2S_GameRank& wanted) {
    constexpr int32_t first = 3, unranked = -1;
    const std::vector<Run>& runs = RunsOf(asked, GameMode::gve, wanted.chapter, WithWhom::Any);
    const int32_t own = RankOf(runs, asked.player);
    S2C_GVERankFourListInfo list{.self_ranking = own > 0 ? own : unranked};
    for (int32_t rank = 1; rank <= static_cast<int32_t>(runs.size()); ++rank) {
        if (rank > first && rank != own) continue;
        const Run& run = runs[static_cast<size_t>(rank) - 1];
        list.info_list.push_back({.session_id = run.session_id,
                                  .name = run.name,
                                  .image = run.image,
                                  .ornament_map = run.ornament_map,
                                  .server_id = run.server_id,
                                  .gender = run.gender,
                                  .level = run.level,
                                  .peerage_info = run.peerage_info,
                                  .cur_rank = rank});
    }
    return {Say(answer::GVE_SMALLRANK_LIST, list)};
}

constexpr ServerAnswer run_rank_answers[] = {
    On<ask::GVE_RANK_LIST, TellGveRanks>(),
    On<ask::GVE_RANK_LEVEL_LIST, TellRanksOfAll>(),
    On<ask::GVE_SMALLRANK_LIST, TellFirst>(),
    On<ask::ENDLESS_RANK_LIST, TellRanksOfAbyss<answer::ENDLESS_RANK_LIST>>(),
    On<ask::ENDLESS_SPAN_RANK_LIST, TellRanksOfAbyss<answer::ENDLESS_SPAN_RANK_LIST>>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature run_ranks{.answers = run_rank_answers};
}

}  // namespace game
