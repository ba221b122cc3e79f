#include <algorithm>
#include <array>
#include <map>

#include "base/serialization/own_records.h"
#include "base/utils.h"
#include "config/managers/lookup.h"
#include "config/records/play_with.h"
#include "config/records/player.h"
#include "net/messages/account.h"
#include "net/messages/honours.h"
#include "tools/local_server/battles/battle_counts.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/goods.h"
#include "tools/local_server/honours/honours.h"
#include "tools/local_server/ornaments/ornaments.h"
#include "tools/local_server/profile/likes.h"
#include "tools/local_server/pvp/ladder.h"
#include "tools/local_server/red_dots.h"
#include "tools/local_server/social/social.h"
#include "tools/local_server/social/ties.h"

// Trophies, badges, and the statistics of a player's battles.
namespace game {

RECORD(Honours, trophies, worn);

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

// ---- trophies

// The numbers that trophies count, in the order of the table.
std::array<int64_t, 7> Deeds(const Asked& asked, int32_t id) {
    const Player player = asked.players.Find(id).value_or(Player());
    const BattleCounts counts = CountsOf(asked, id);
    int64_t furthest = 0;
    for (const auto& [level, summary] : counts.endless)
        furthest = std::max<int64_t>(furthest, summary.max_wave);
    const int64_t friends = IsSample(id) ? id % 23 + 2 : std::ssize(asked.players.Find(id, ties).friends);
    return {counts.Wins(),
            player.character.level,
            std::ssize(player.heroes.gve_card_package.Keys()),
            friends,
            IsSample(id) ? SampleLikes(player) : player.character.like_count,
            furthest,
            counts.duels.total_win_count + counts.fair_duels.total_win_count};
}

// Raises a trophy to the tier that this count reaches.
void Grow(const TrophyConfigVO& trophy, int64_t count, int64_t now, S2C_HonorInfo& info) {
    info.count = std::max(info.count, count);  // as a tier that was reached stays
    int32_t tier = 0;
    for (const int32_t target : trophy.trophy_value) {
        if (count < target) break;
        if (!info.get_honor_time.Has(++tier)) {
            info.get_honor_time[tier] = now;
            info.time = now;
        }
    }
    info.level = std::max(info.level, tier);
}

}  // namespace

Honours HonoursOf(const Asked& asked, int32_t player) {
    Honours honours = asked.players.Find(player, kept_honours);
    const auto deeds = Deeds(asked, player);
    const int64_t now = tolvi::Utils::GetCurrentMillisecond();
    for (const TrophyConfigVO& trophy : asked.service.tables.Get<PlayerConfigVO>().trophy) {
        const size_t place = static_cast<size_t>(trophy.id) - 1;
        if (place >= deeds.size()) continue;
        auto info = std::ranges::find(honours.trophies, trophy.id, &S2C_HonorInfo::honor_id);
        if (info == honours.trophies.end())
            info = honours.trophies.insert(info, S2C_HonorInfo{.honor_id = trophy.id});
        Grow(trophy, deeds[place], now, *info);
    }
    if (IsSample(player)) {
        const auto best = std::ranges::max_element(honours.trophies, {}, &S2C_HonorInfo::level);
        if (best != honours.trophies.end() && best->level > 0)
            honours.worn = {{.type = 1, .id = best->honor_id}};
    }
    return honours;
}

int64_t PointsOf(const Asked& asked, const Honours& honours) {
    int64_t points = 0;
    for (const S2C_HonorInfo& info : honours.trophies) {
        const TrophyConfigVO* trophy =
            FirstWhere(asked.service.tables.Get<PlayerConfigVO>().trophy, &TrophyConfigVO::id, info.honor_id);
        const std::vector<int32_t>& worth = FieldOf(trophy, &TrophyConfigVO::achievement_exp);
        for (size_t tier = 0; tier < worth.size() && static_cast<int32_t>(tier) < info.level; ++tier)
            points += worth[tier];
    }
    return points;
}

namespace {

struct SamplePoints {
    std::map<int32_t, int64_t> of;  // by player
};

}  // namespace

int64_t AchievementOf(const Asked& asked, int32_t player) {
    if (!IsSample(player)) return PointsOf(asked, HonoursOf(asked, player));
    auto& known = asked.service.Remember<SamplePoints>().of;
    const auto points = known.find(player);
    if (points != known.end()) return points->second;
    return known[player] = PointsOf(asked, HonoursOf(asked, player));
}

namespace {

// The red dot for rewards of trophies that the player hasn't taken yet.
Said RewardDot(const Honours& honours) {
    const bool has_reward = std::ranges::any_of(honours.trophies, [](const S2C_HonorInfo& info) {
        return info.level > std::ssize(info.receive_record);
    });
    return TellRedDots({{RedDotType::ACHIEVEMENT, has_reward}});
}

// Saves the player's trophies with the times when he reached them, and tells him of new ones. The first time
// all are saved, but none is told.
Honours KeepHonours(const Asked& asked) {
    const std::vector<S2C_HonorInfo> before = asked.players.Find(asked.player, kept_honours).trophies;
    const Honours honours = HonoursOf(asked, asked.player);
    asked.players.Change(asked.player, kept_honours, [&](Honours& kept, Player&) { kept = honours; });
    S2C_HonorsLevelUp reached;
    for (const S2C_HonorInfo& info : before) {
        const auto now = std::ranges::find(honours.trophies, info.honor_id, &S2C_HonorInfo::honor_id);
        if (now != honours.trophies.end() && now->level > info.level)
            reached.honors.push_back({.type = info.honor_id, .new_level = now->level, .count = now->count});
    }
    if (!reached.honors.empty()) {
        asked.service.Tell(asked.player, Say(answer::HONOR_LEVEL_UP_SYNC, reached));
        asked.service.Tell(asked.player, RewardDot(honours));
    }
    return honours;
}

// The reward of a trophy's tier.
Goods RewardOf(const ServerTables& tables, int32_t trophy, int32_t tier) {
    const TrophyCaseVO* reward = FirstWhere(tables.Get<PlayerConfigVO>().trophy_case, &TrophyCaseVO::id,
                                            trophy, &TrophyCaseVO::level, tier);
    return reward ? GoodsOf(reward->resource, reward->item_reward) : Goods();
}

// Gives him the ornaments that have joined a reward since he took it.
void BringLateOrnaments(const Asked& asked, const Honours& honours) {
    const ServerTables& tables = asked.service.tables;
    const auto& ornaments = tables.Get<PlayWithConfigVO>().play_with_ornament;
    const Player self = asked.Self();
    std::vector<S2C_ItemReward> late;
    for (const S2C_HonorInfo& info : honours.trophies) {
        for (const int32_t tier : info.receive_record) {
            for (const S2C_ItemReward& item : RewardOf(tables, info.honor_id, tier).items) {
                const PlayWithOrnament* row = ornaments.Find(item.id);
                const bool lasts = row && row->card_effectivetime <= 0;
                if (lasts && !KeepsOrnament(tables, self, item.id)) late.push_back(item);
            }
        }
    }
    if (late.empty()) return;
    asked.players.Change(asked.player, [&](Player& player) { Players::Give(player, {}, late); });
}

// Also counts what the player has won while he was offline.
Messages Greet(const Asked& asked) {
    const Honours honours = KeepHonours(asked);
    BringLateOrnaments(asked, honours);
    return {RewardDot(honours)};
}

// Looks for new trophies, as any family can cause one.
void LookForTrophies(const Asked& asked) {
    const auto before = asked.players.See(asked.player, kept_honours);
    const std::vector<S2C_HonorInfo> now = HonoursOf(asked, asked.player).trophies;
    if (!std::ranges::equal(before->trophies, now, {}, &S2C_HonorInfo::level, &S2C_HonorInfo::level))
        KeepHonours(asked);
}

// Saves nothing as long as there are no new ones: somebody may be fighting.
Messages TellAgain(const Asked& asked) {
    LookForTrophies(asked);
    return {RewardDot(asked.players.Find(asked.player, kept_honours))};
}

Messages ListTrophies(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    const Honours honours =
        wanted.session_id == asked.player ? KeepHonours(asked) : HonoursOf(asked, wanted.session_id);
    return {Say(answer::BATTLE_HONOR, {.honors = honours.trophies, .honor_exp = PointsOf(asked, honours)})};
}

// Gives the reward of a tier, once.
Messages TakeReward(const Asked& asked, const C2S_ReceiveAchievementHonorRewards& wanted) {
    const Honours honours = KeepHonours(asked);
    const auto info = std::ranges::find(honours.trophies, wanted.honor_id, &S2C_HonorInfo::honor_id);
    if (info == honours.trophies.end() || wanted.level < 1 || wanted.level > info->level) return {};
    const Goods goods = RewardOf(asked.service.tables, wanted.honor_id, wanted.level);
    Messages messages;
    S2C_HonorInfo told;
    asked.players.Change(asked.player, kept_honours, [&](Honours& kept, Player& player) {
        S2C_HonorInfo& own = *std::ranges::find(kept.trophies, wanted.honor_id, &S2C_HonorInfo::honor_id);
        if (!IsIn(own.receive_record, wanted.level)) {
            own.receive_record.push_back(wanted.level);
            messages = Players::Give(player, goods.resources, goods.items);
        }
        told = own;
    });
    messages.push_back(Say(answer::RECEIVE_ACHIEVEMENT_HONOR_REWARDS, told));
    messages.push_back(RewardDot(asked.players.Find(asked.player, kept_honours)));
    return messages;
}

// Wears one honour of each type. Id 0 takes it off.
Messages Wear(const Asked& asked, const C2S_SettingDecoration& wanted) {
    constexpr int32_t trophy = 1, season = 2;
    const bool is_known = wanted.type == trophy || wanted.type == season;
    const Honours honours = KeepHonours(asked);
    const auto reached = [&](const S2C_HonorInfo& info) {
        return info.honor_id == wanted.id && info.level > 0;
    };
    const auto& seasons = CountsOf(asked, asked.player).seasons.season_infos;
    const bool is_his =
        wanted.id == 0 ||
        (wanted.type == trophy ? std::ranges::any_of(honours.trophies, reached)
                               : std::ranges::count(seasons, wanted.id, &S2C_PVPSeasonInfo::season_id) > 0);
    if (!is_known || !is_his) return {};
    const D2D_Decoration worn{.type = wanted.type, .id = wanted.id};
    asked.players.Change(asked.player, kept_honours, [&](Honours& kept, Player&) {
        std::erase_if(kept.worn, [&](const D2D_Decoration& one) { return one.type == worn.type; });
        if (worn.id != 0) kept.worn.push_back(worn);
    });
    return {Say(answer::SETTING_DECORATION, worn)};
}

// ---- battles

// How many duels were fought and won for a rank, in all seasons. `duels` also has those among friends and in
// teams.
S2C_BattleStatisticsSummary Ranked(S2C_BattleStatisticsSummary duels,
                                   const std::vector<S2C_PVPSeasonInfo>& seasons) {
    duels.total_count = duels.total_win_count = 0;
    for (const S2C_PVPSeasonInfo& season : seasons) {
        duels.total_count += season.season_total_count;
        duels.total_win_count += season.season_win_count;
    }
    return duels;
}

Messages TellStatistics(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    if (!asked.players.Find(wanted.session_id)) return {};
    const BattleCounts counts = CountsOf(asked, wanted.session_id);
    const Asked him = asked.service.For(wanted.session_id);
    const auto duels = [&](const S2C_BattleStatisticsSummary& summary, GameMode mode) {
        const S2C_PVPRankLevelInfo rank = RankOf(him, mode);
        const Ladder ladder = LadderOf(him, ArenaOf(mode));
        S2C_PVPRankLevelInfo best = IsBetter(ladder.best, rank) ? ladder.best : rank;
        for (const S2C_PVPArenaRankInfo& season : ladder.past.Values()) {
            const S2C_PVPRankLevelInfo& top = season.season_top_rank_level_info;
            if (IsBetter(top, best)) best = top;
        }
        return S2C_PVPStatisticsSummarys{
            .summarys = summary, .rank_level_info = rank, .history_rank_level_info = best};
    };
    return {
        Say(answer::BATTLE_STATISTICS_SUMMARY,
            {.gve_summarys = counts.gve,
             .gve_endless_summarys = counts.endless,
             .pvp_summarys = duels(Ranked(counts.duels, counts.seasons.season_infos), GameMode::pvp_1v1_rank),
             .fair_pvp_summarys = duels(counts.fair_duels, GameMode::pvp_fair)})};
}

S2C_PVPSeasonInfos SeasonsOf(const Asked& asked, int32_t player) {
    S2C_PVPSeasonInfos seasons = CountsOf(asked, player).seasons;
    const Asked him = asked.service.For(player);
    const int32_t now = PresentSeason(asked.service.tables);
    const auto set_rank = [&](std::vector<S2C_PVPSeasonInfo>& infos, GameMode mode) {
        const Ladder ladder = LadderOf(him, ArenaOf(mode));
        for (S2C_PVPSeasonInfo& info : infos) {
            const S2C_PVPArenaRankInfo* ended = ladder.past.Find(info.season_id);
            if (ended) info.rank_level_info = ended->rank_level_info;
            if (info.season_id == now) info.rank_level_info = RankOf(him, mode);
        }
    };
    set_rank(seasons.season_infos, GameMode::pvp_1v1_rank);
    set_rank(seasons.fair_season_infos, GameMode::pvp_fair);
    return seasons;
}
Messages TellSeasons(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    return {Say(answer::HISTORY_SEASON_INFOS, SeasonsOf(asked, wanted.session_id))};
}
Messages TellPastSeasons(const Asked& asked, const D2D_SessionIdHolder& wanted) {
    S2C_PVPSeasonInfos seasons = SeasonsOf(asked, wanted.session_id);
    for (auto* infos : {&seasons.season_infos, &seasons.fair_season_infos}) {
        std::erase_if(*infos, [now = PresentSeason(asked.service.tables)](const S2C_PVPSeasonInfo& info) {
            return info.season_id == now;
        });
    }
    return {Say(answer::HISTORY_SEASON_NOT_CONTAIN_CURRENT, seasons)};
}

constexpr ServerAnswer answers[] = {
    On<ask::BATTLE_HONOR, ListTrophies>(),
    On<ask::RECEIVE_ACHIEVEMENT_HONOR_REWARDS, TakeReward>(),
    On<ask::SETTING_DECORATION, Wear>(),
    On<ask::BATTLE_STATISTICS_SUMMARY, TellStatistics>(),
    On<ask::HISTORY_SEASON_INFOS, TellSeasons>(),
    On<ask::HISTORY_SEASON_NOT_CONTAIN_CURRENT, TellPastSeasons>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature honours{
    .answers = answers, .after_login = Greet, .after_return = TellAgain, .look_after = LookForTrophies};
}

}  // namespace game
