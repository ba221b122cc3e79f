#include <algorithm>
#include <optional>

#include "config/records/campaign.h"
#include "net/messages/gve.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/gve/level_records.h"
#include "tools/local_server/people.h"

// Who has done best in the levels that players fight side by side.
namespace game {

namespace {

using Run = S2C_GVERankPlayerInfo;

// What lists show of a player.
template <class Info>
void Show(const Player& player, Info& info) {
    info.session_id = player.id;
    info.name = player.character.name;
    info.image = player.character.image;
    info.gender = player.character.gender;
    info.level = player.character.level;
    info.peerage_info = player.character.peerage_info;
}

// Of those who fought; robots have no account.
void ShowAll(const Players& players, const Player& owner, Run& run) {
    Show(owner, run);
    std::erase_if(run.player_arr, [&](S2C_GVERankPlayerRoomInfo& member) {
        const std::optional<Player> player = players.Find(member.session_id);
        if (player) Show(*player, member);
        return !player;
    });
}

// The sample players have all won, the better ones faster.
Run SampleRun(size_t place, int32_t level) {
    constexpr int32_t last_wave = 13;
    const auto number = static_cast<int32_t>(place);
    Run run{.gve_level = level,
            .wave_index = last_wave,
            .waste_time = (405 + 13 * number + 7 * level) * 1000LL,
            .result_time = 1'790'000'000'000 - int64_t{number} * 7'300'000,
            .is_win = true};
    for (const size_t member : {place, place ^ 1}) {
        run.player_arr.push_back({.session_id = People()[member].player.id,
                                  .damage = engine::BigInt(900'000 - 31'000 * static_cast<int64_t>(member))});
    }
    return run;
}

// The best first.
std::vector<Run> RunsIn(const Asked& asked, int32_t level) {
    constexpr size_t samples = 12;
    std::vector<Run> runs;
    for (size_t place = 0; place < samples; ++place) {
        runs.push_back(SampleRun(place, level));
        ShowAll(asked.players, People()[place].player, runs.back());
    }
    for (const int32_t id : asked.players.Ids()) {
        for (Run& run : asked.players.Find(id, level_records).best) {
            if (run.gve_level != level || run.wave_index == 0) continue;
            ShowAll(asked.players, *asked.players.Find(id), run);
            runs.push_back(std::move(run));
        }
    }
    std::ranges::stable_sort(runs, IsBetter);
    return runs;
}

// From 1; 0 for who isn't among them.
int32_t RankOf(const std::vector<Run>& runs, int32_t player) {
    const auto own = std::ranges::find(runs, player, &Run::session_id);
    return own == runs.end() ? 0 : static_cast<int32_t>(own - runs.begin()) + 1;
}

Messages TellRanks(const Asked& asked, const C2S_GameRank& wanted) {
    constexpr size_t most = 50;
    S2C_GVERankListInfo list{.info_list = RunsIn(asked, wanted.chapter)};
    list.self_ranking = RankOf(list.info_list, asked.player);
    if (list.self_ranking > 0) list.self_info = list.info_list[static_cast<size_t>(list.self_ranking) - 1];
    if (list.info_list.size() > most) list.info_list.resize(most);
    return {Say(S2C_MESSAGE_TYPE::GVE_RANK_LIST, list)};
}

// The first three, and the player himself.
Messages TellFirst(const Asked& asked, const C2S_GameRank& wanted) {
    constexpr int32_t first = 3, unranked = -1;
    const std::vector<Run> runs = RunsIn(asked, wanted.chapter);
    const int32_t own = RankOf(runs, asked.player);
    S2C_GVERankFourListInfo list{.self_ranking = own > 0 ? own : unranked};
    for (int32_t rank = 1; rank <= static_cast<int32_t>(runs.size()); ++rank) {
        if (rank > first && rank != own) continue;
        const Run& run = runs[static_cast<size_t>(rank) - 1];
        list.info_list.push_back({.session_id = run.session_id,
                                  .name = run.name,
                                  .image = run.image,
                                  .gender = run.gender,
                                  .level = run.level,
                                  .peerage_info = run.peerage_info,
                                  .cur_rank = rank});
    }
    return {Say(S2C_MESSAGE_TYPE::GVE_SMALLRANK_LIST, list)};
}

constexpr ServerAnswer answers[] = {
    On<C2S_MESSAGE_TYPE::GVE_RANK_LIST, TellRanks>(),
    On<C2S_MESSAGE_TYPE::GVE_SMALLRANK_LIST, TellFirst>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature gve_ranks{.answers = answers};
}

}  // namespace game
