#include "tools/local_server/line_ups/line_ups.h"

#include <algorithm>
#include <utility>

#include "base/serialization/own_records.h"
#include "battle/loop/mode_family.h"
#include "config/constants/hero_colour.h"
#include "config/managers/lookup.h"
#include "config/records/campaign.h"
#include "config/records/heroes.h"
#include "engine/core/text.h"
#include "net/messages/items.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/battle_setup.h"

namespace game {

namespace {

constexpr Kept<LineUps> kept{"line_ups"};

bool IsEndless(GameMode mode) {
    return mode == GameMode::endless || mode == GameMode::endless_train;
}

}  // namespace

void LineUps::MakeSlots() {
    for (S2C_BanCardPoolList* pools : {&coop_pools, &duel_pools, &fair_pools}) {
        while (pools->pool_info.size() < slots) pools->pool_info.push_back({.pool_name = "empty"});
    }
    for (S2C_RecommondBattleArrays* teams : {&coop_teams, &endless_teams, &duel_teams, &fair_teams})
        teams->recommond_battle_arrays.resize(slots);
}

LineUps LineUps::Of(const Asked& asked) {
    constexpr size_t most = 6;
    std::vector<int32_t> best;
    for (const BattleSetup::Hero& hero : BattleSetup::HeroesOf(asked)) best.push_back(hero.id);
    if (best.size() > most) {
        // They stand by colour. Only common ones come in the first wave, and draws go on until one of the
        // team does.
        const auto& known = asked.service.tables.Get<HeroConfigVO>().hero;
        const auto common = std::find_if(best.begin() + most - 1, best.end(), [&](int32_t hero) {
            return FieldOf(known.Find(hero), &HeroDataVO::colour) == HeroColour::blue;
        });
        if (common != best.end()) best[most - 1] = *common;
        best.resize(most);
    }

    LineUps own = asked.players.Find(asked.player, kept);
    own.MakeSlots();
    for (S2C_RecommondBattleArrays* teams :
         {&own.coop_teams, &own.endless_teams, &own.duel_teams, &own.fair_teams}) {
        D2D_BattleArray& first = teams->recommond_battle_arrays.front();
        if (first.from != made) first.hero_ids = best;
    }
    return own;
}

void LineUps::Change(const Asked& asked, const std::function<void(LineUps& own)>& change) {
    bool has_other_uses = false;
    asked.players.Change(asked.player, kept, [&](LineUps& own, Player& player) {
        own.MakeSlots();
        change(own);
        has_other_uses = own.CountUses(player.heroes);
    });
    if (has_other_uses)
        asked.service.Tell(asked.player, Say(S2C_MESSAGE_TYPE::PACKAGE_GVE_HERO_SYNC, asked.Self().heroes));
}

bool LineUps::CountUses(S2C_GveHeroesPackage& heroes) const {
    bool has_changed = false;
    for (const int32_t id : std::vector<int32_t>(heroes.gve_card_package.Keys())) {
        int64_t uses = 0;
        for (const S2C_RecommondBattleArrays* teams :
             {&coop_teams, &endless_teams, &duel_teams, &fair_teams}) {
            uses += std::ranges::count_if(teams->recommond_battle_arrays, [id](const D2D_BattleArray& team) {
                return team.from == made && Has(team.hero_ids, id);
            });
        }
        has_changed |= std::exchange(heroes.gve_card_package[id].use_times, uses) != uses;
    }
    return has_changed;
}

S2C_RecommondBattleArrays LineUps::*LineUps::TeamsOf(int32_t kind) {
    return kind == endless ? &LineUps::endless_teams : &LineUps::coop_teams;
}
std::string LineUps::FieldKey(int32_t kind, int32_t chapter, int32_t slot) {
    return engine::Concat(kind, '/', chapter, '/', slot);
}

const std::vector<int32_t>& LineUps::Bans(GameMode mode, int32_t slot) const {
    const S2C_BanCardPoolList& pools = mode == GameMode::pvp_fair         ? fair_pools
                                       : IsMode(mode, ModeFamily::versus) ? duel_pools
                                                                          : coop_pools;
    return ItemAt(pools.pool_info, slot).ban_card_config_ids;
}

tolvi::OrderedMap<int32_t, D2D_LineHeroInfo> LineUps::Team(const Asked& asked, GameMode mode, int32_t level,
                                                           int32_t slot) const {
    const Kind kind = IsEndless(mode) ? endless : coop;
    const S2C_RecommondBattleArrays& teams = mode == GameMode::pvp_fair         ? fair_teams
                                             : IsMode(mode, ModeFamily::versus) ? duel_teams
                                                                                : this->*TeamsOf(kind);
    const LevelInfo* info =
        FirstWhere(asked.service.tables.Get<LevelCampaignConfigVO>().level_info, &LevelInfo::level, level);
    const int32_t field = kind == endless ? level : FieldOf(info, &LevelInfo::chapter);
    const bool has_places = IsMode(mode, ModeFamily::gve | ModeFamily::endless);
    const auto* standing = has_places ? places.Find(FieldKey(kind, field, slot)) : nullptr;
    tolvi::OrderedMap<int32_t, D2D_LineHeroInfo> team;
    const D2D_BattleArray& chosen = ItemAt(teams.recommond_battle_arrays, slot);
    if (mode == GameMode::stone && chosen.from != made) return team;  // nobody is drawn there: his best fight
    for (const int32_t hero : chosen.hero_ids) {
        const D2D_LineHeroInfo* place = standing ? standing->lineup_hero_info_map.Find(hero) : nullptr;
        team[hero] = place ? *place : D2D_LineHeroInfo{.position = -1};
    }
    return team;
}

RECORD(LineUps, coop_pools, duel_pools, fair_pools, coop_teams, endless_teams, duel_teams, fair_teams,
       places);

}  // namespace game
