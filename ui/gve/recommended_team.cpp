#include "ui/gve/recommended_team.h"

#include <algorithm>
#include <vector>

#include "app/stores/belongings/hero_collection.h"
#include "app/stores/player/held_records.h"
#include "app/stores/progress/campaign_progress.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "config/constants/hero_colour.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "config/managers/lookup.h"
#include "net/messages/line_ups.h"

namespace game {

namespace {

constexpr int32_t side_by_side = 1;  // a kind of teams

// Whether the player has more than half of the team's rare heroes.
bool IsWithinReach(const LineupConfigVO& team) {
    int32_t all = 0, owned = 0;
    for (const int32_t skin : team.hero_id) {
        const HeroDataVO* hero = HeroConfigManager::Instance().GetHeroData(skin);
        if (!hero || hero->colour != HeroColour::orange) continue;
        ++all;
        if (Store<HeroCollection>().HasGveHero(skin)) ++owned;
    }
    return owned > all / 2;
}

}  // namespace

void RecommendedTeam::CheckRecommondTips(const engine::Component& page, int32_t level) {
    if (level == level_ || Store<CampaignProgress>().GveIsPassLevel(level)) return;
    level_ = level;
    if (PlayerConfigManager::Instance().TryGetRecommondHeroByLevel(level).empty()) return;
    teams_.Ask(page, C2S_MESSAGE_TYPE::GVE_RECOMMOND_BATTLE_ARRAY, {.int_value = side_by_side},
               S2C_MESSAGE_TYPE::GVE_RECOMMOND_BATTLE_ARRAY,
               [this](const S2C_RecommondBattleArrays& teams) { ShowRecommond(teams); });
}

void RecommendedTeam::ShowRecommond(const S2C_RecommondBattleArrays& teams) {
    Store<HeldRecords>().gve_recommond_battle_arrays = teams;
    const auto has_heroes = [](const D2D_BattleArray& team) { return !team.hero_ids.empty(); };
    const auto& recommended = PlayerConfigManager::Instance().TryGetRecommondHeroByLevel(level_);
    if (recommended.empty() || std::ranges::any_of(teams.recommond_battle_arrays, has_heroes)) return;
    const auto best =
        std::ranges::find_if(recommended, [](const LineupConfigVO* team) { return IsWithinReach(*team); });
    const LineupConfigVO& team = best == recommended.end() ? *recommended.front() : **best;
    C2S_SetUpGveRecommondBattleArray wanted{.chapter = 1, .index = 0, .battle_type = side_by_side};
    // Some tables only list the most important heroes here, and no pads.
    const bool has_pads = team.core_hero.size() == team.hero_id.size();
    for (size_t i = 0; i < team.hero_id.size(); ++i)
        wanted.lineup_hero_info_map[team.hero_id[i]].position = has_pads ? team.core_hero[i] : -1;
    Server::Send(C2S_MESSAGE_TYPE::GVE_SET_BATTLE_ARRAY_POSITION, wanted);
}

}  // namespace game
