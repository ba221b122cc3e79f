#include <algorithm>
#include <optional>
#include <string>
#include <utility>

#include "config/managers/lookup.h"
#include "config/records/campaign.h"
#include "config/records/cards.h"
#include "config/records/endless.h"
#include "config/records/heroes.h"
#include "net/messages/account.h"
#include "net/messages/line_ups.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/line_ups/line_ups.h"
#include "tools/local_server/line_ups/refusals.h"
#include "tools/local_server/names.h"
#include "tools/local_server/ornaments/ornaments.h"
#include "tools/local_server/preparation/preparation.h"
#include "tools/local_server/system_settings.h"

namespace game {

namespace {

namespace ask = C2S_MESSAGE_TYPE;
namespace answer = S2C_MESSAGE_TYPE;

bool IsSlot(int32_t slot) {
    return slot >= 0 && slot < LineUps::slots;
}
// The name as it's saved; nothing for one that can't be. An empty name stands for the default one.
std::optional<std::string> NameOf(const std::string& written) {
    constexpr size_t longest = 12;  // characters
    std::string name = NameIn(written, longest);
    return name.empty() && !written.empty() ? std::nullopt : std::optional(std::move(name));
}
// The ids that are heroes, in the same order and without repetitions.
std::vector<int32_t> Known(const Asked& asked, const std::vector<int32_t>& heroes) {
    const auto& table = asked.service.tables.Get<HeroConfigVO>().hero;
    std::vector<int32_t> known;
    for (const int32_t hero : heroes) {
        if (table.Has(hero) && !Has(known, hero)) known.push_back(hero);
    }
    return known;
}

// ---- who is left out

// Whether too few heroes would be left, in all or of a colour. The rarest and special ones have no limit of
// their own.
bool AreTooMany(const Asked& asked, const std::vector<int32_t>& banned) {
    const auto setting = [&](int32_t id) {
        return FieldOf(Setting(asked.service.tables, static_cast<SYSTEMCONFIG_ID>(id)), &SystemVO::intvalue);
    };
    const int32_t needed = setting(10020), least = setting(10021);
    if (banned.empty()) return false;
    const std::vector<int32_t> owned = asked.Self().heroes.gve_card_package.Keys();
    const auto count = static_cast<int32_t>(owned.size());
    if (count <= needed || count - static_cast<int32_t>(banned.size()) < least) return true;

    const HeroConfigVO& table = asked.service.tables.Get<HeroConfigVO>();
    const auto colour_of = [&](int32_t hero) {
        if (Has(table.special_heroes, hero)) return -1;
        const HeroColorTransformate* changed = table.color_transformate.Find(hero);
        return changed ? changed->color : FieldOr(table.hero.Find(hero), &HeroDataVO::colour, -1);
    };
    const std::vector<int32_t>& limits = asked.service.tables.Get<CardConfigVO>().ban_card_limit;
    constexpr int32_t rarest = 3;
    for (int32_t colour = 0; colour < rarest; ++colour) {
        int32_t out = 0, stay = 0;
        for (const int32_t hero : owned) {
            if (colour_of(hero) == colour) ++(Has(banned, hero) ? out : stay);
        }
        if (out > 0 && stay < ItemAt(limits, colour)) return true;
    }
    return false;
}

template <auto pools, auto list>
Messages TellPools(const Asked& asked) {
    return {Say(list, LineUps::Of(asked).*pools)};
}
template <auto pools, auto list, auto done, auto refused>
Messages SetPool(const Asked& asked, const C2S_SetBanCardInfo& wanted) {
    const std::vector<int32_t> heroes = Known(asked, wanted.ban_card_config_ids);
    const std::optional<std::string> name = NameOf(wanted.card_pool_name);
    if (!name) return {Refuse(refused, refused::BadName)};
    if (!IsSlot(wanted.pool_index)) return {Refuse(refused, refused::NoSuchLineUp)};
    if (AreTooMany(asked, heroes)) return {Refuse(refused, refused::TooManyLeftOut)};
    LineUps::Change(asked, [&](LineUps& own) {
        (own.*pools).pool_info[static_cast<size_t>(wanted.pool_index)] = {*name, heroes};
    });
    return {Say(list, LineUps::Of(asked).*pools), SayDefault(done)};
}

// ---- teams

Messages RefuseLineUp(Refused why_not = refused::NoSuchLineUp) {
    return {Refuse(answer::GLOBAL_ERROR_MESSAGE, why_not)};
}

template <auto teams, auto list>
Messages TellTeams(const Asked& asked) {
    return {Say(list, LineUps::Of(asked).*teams)};
}
template <auto teams, auto list>
Messages SetTeam(const Asked& asked, const C2S_SetUpRecommondBattleArray& wanted) {
    if (!IsSlot(wanted.index)) return RefuseLineUp();
    const std::optional<std::string> name = NameOf(wanted.battle_array.name);
    if (!name) return RefuseLineUp(refused::BadName);
    LineUps::Change(asked, [&](LineUps& own) {
        (own.*teams).recommond_battle_arrays[static_cast<size_t>(wanted.index)] = {
            .name = *name, .hero_ids = Known(asked, wanted.battle_array.hero_ids), .from = LineUps::made};
    });
    return TellTeams<teams, list>(asked);
}

// Sends the teams, and which of them the preset in use has chosen.
Said SayCoopTeams(const Asked& asked, int32_t kind) {
    S2C_RecommondBattleArrays teams = LineUps::Of(asked).*LineUps::TeamsOf(kind);
    teams.selected_id = PresetInUse(asked, GameMode::gve, PRESET_TYPE::MY_TEAM);
    return Say(answer::GVE_RECOMMOND_BATTLE_ARRAY, teams);
}
Messages TellCoopTeams(const Asked& asked, const C2S_IntHolder& kind) {
    return {SayCoopTeams(asked, kind.int_value)};
}

// ---- who stands where

// Without heroes who have left the team since.
Messages TellPlaces(const Asked& asked, const C2S_GetGveBattleArray& wanted) {
    const LineUps own = LineUps::Of(asked);
    const auto& teams = (own.*LineUps::TeamsOf(wanted.battle_type)).recommond_battle_arrays;
    const std::vector<int32_t>& team = ItemAt(teams, wanted.index).hero_ids;
    S2C_GveRecommondBattleArrays standing;
    if (const auto* places =
            own.places.Find(LineUps::FieldKey(wanted.battle_type, wanted.chapter, wanted.index))) {
        for (const auto& [hero, place] : places->lineup_hero_info_map)
            if (Has(team, hero)) standing.lineup_hero_info_map[hero] = place;
    }
    return {Say(answer::GVE_BATTLE_ARRAY_POSITION, standing)};
}

bool IsField(const Asked& asked, int32_t kind, int32_t chapter) {
    const ServerTables& tables = asked.service.tables;
    if (kind == LineUps::endless)
        return FirstWhere(tables.Get<EndlessLevelCampaignConfigVO>().level_info, &EndlessLevelInfo::level,
                          chapter);
    return kind == LineUps::coop &&
           FirstWhere(tables.Get<LevelCampaignConfigVO>().level_info, &LevelInfo::chapter, chapter);
}

// Saves where the heroes of a team stand on a field. The team then consists of these heroes. Those who were
// in it before keep their pads on other fields.
Messages SetPlaces(const Asked& asked, const C2S_SetUpGveRecommondBattleArray& wanted) {
    constexpr size_t most_equipment = 20;  // of a hero: more than he can wear
    const int32_t kind = wanted.battle_type;
    if (!IsSlot(wanted.index) || !IsField(asked, kind, wanted.chapter)) return RefuseLineUp();
    const std::vector<int32_t> heroes = Known(asked, wanted.lineup_hero_info_map.Keys());
    S2C_GveRecommondBattleArrays places;
    std::vector<int32_t> taken;
    for (const int32_t hero : heroes) {
        const D2D_LineHeroInfo& place = wanted.lineup_hero_info_map.At(hero);
        if (place.position < 0 || Has(taken, place.position)) continue;
        taken.push_back(place.position);
        D2D_LineHeroInfo& kept = places.lineup_hero_info_map[hero] = place;
        for (std::vector<int32_t>* equipment : {&kept.equip_ids, &kept.equip_alchemy_ids})
            equipment->resize(std::min(equipment->size(), most_equipment));
    }
    LineUps::Change(asked, [&](LineUps& own) {
        D2D_BattleArray& team =
            (own.*LineUps::TeamsOf(kind)).recommond_battle_arrays[static_cast<size_t>(wanted.index)];
        team.hero_ids = heroes;
        team.from = LineUps::made;
        own.places[LineUps::FieldKey(kind, wanted.chapter, wanted.index)] = places;
    });
    ShowOthers(asked);  // who has put no hero on show is shown with the best one of his team
    return {Say(answer::GVE_SET_BATTLE_ARRAY_POSITION)};
}

// The request doesn't say which kind of team it means, so both kinds get the name.
Messages RenameTeam(const Asked& asked, const C2S_SetUpGveRecommondBattleArrayName& wanted) {
    if (!IsSlot(wanted.index)) return RefuseLineUp();
    const std::optional<std::string> name = NameOf(wanted.name);
    if (!name) return RefuseLineUp(refused::BadName);
    LineUps::Change(asked, [&](LineUps& own) {
        for (S2C_RecommondBattleArrays* teams : {&own.coop_teams, &own.endless_teams})
            teams->recommond_battle_arrays[static_cast<size_t>(wanted.index)].name = *name;
    });
    return {Say(answer::GVE_SET_UP_RECOMMOND_BATTLE_ARRAY_NAME, {.index = wanted.index, .name = *name})};
}

constexpr auto coop_bans = &LineUps::coop_pools, duel_bans = &LineUps::duel_pools,
               fair_bans = &LineUps::fair_pools;
constexpr auto duellists = &LineUps::duel_teams, fair_duellists = &LineUps::fair_teams;

constexpr ServerAnswer answers[] = {
    On<ask::GVE_BAN_POOL_INFO, TellPools<coop_bans, answer::GVE_BAN_CARD_POOL_INFO>>(),
    On<ask::GVE_SET_BAN_POOL,
       SetPool<coop_bans, answer::GVE_BAN_CARD_POOL_INFO, answer::GVE_SET_CARD_POOL_SUCCESS,
               answer::GVE_SET_BAN_CARD_POOL_ERROR>>(),
    On<ask::PVP_BAN_POOL_INFO, TellPools<duel_bans, answer::PVP_BAN_CARD_POOL_INFO>>(),
    On<ask::PVP_SET_BAN_POOL,
       SetPool<duel_bans, answer::PVP_BAN_CARD_POOL_INFO, answer::PVP_SET_CARD_POOL_SUCCESS,
               answer::PVP_SET_BAN_CARD_POOL_ERROR>>(),
    On<ask::PVP_FAIR_BAN_CARD_POOL, TellPools<fair_bans, answer::PVP_FAIR_BAN_CARD_POOL>>(),
    On<ask::SET_PVP_FAIR_BAN_CARD_POOL,
       SetPool<fair_bans, answer::PVP_FAIR_BAN_CARD_POOL, answer::SET_PVP_FAIR_BAN_CARD_POOL,
               answer::SET_PVP_FAIR_BAN_CARD_POOL_ERROR>>(),

    On<ask::RECOMMOND_BATTLE_ARRAY, TellTeams<duellists, answer::RECOMMOND_BATTLE_ARRAY>>(),
    On<ask::SET_UP_RECOMMOND_BATTLE_ARRAY, SetTeam<duellists, answer::SET_UP_RECOMMOND_BATTLE_ARRAY>>(),
    On<ask::PVP_FAIR_RECOMMOND_ARRAY, TellTeams<fair_duellists, answer::PVP_FAIR_RECOMMOND_ARRAY>>(),
    On<ask::SET_PVP_FAIR_RECOMMOND_ARRAY, SetTeam<fair_duellists, answer::SET_PVP_FAIR_RECOMMOND_ARRAY>>(),

    On<ask::GVE_RECOMMOND_BATTLE_ARRAY, TellCoopTeams>(),
    On<ask::GVE_BATTLE_ARRAY_POSITION, TellPlaces>(),
    On<ask::GVE_SET_BATTLE_ARRAY_POSITION, SetPlaces>(),
    On<ask::GVE_SET_UP_RECOMMOND_BATTLE_ARRAY_NAME, RenameTeam>(),
};

}  // namespace

namespace server_features {
extern const ServerFeature line_ups{.answers = answers};
}

}  // namespace game
