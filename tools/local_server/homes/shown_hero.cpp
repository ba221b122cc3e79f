#include <algorithm>

#include "config/records/cards.h"
#include "config/records/pets.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/souls.h"
#include "tools/local_server/heroes/wearing.h"
#include "tools/local_server/homes/homes.h"
#include "tools/local_server/social/social.h"

namespace game {

namespace {

std::vector<S2C_HeroRuneCommonInfo> RunesOf(const S2C_RunePackage& package, int32_t hero) {
    std::vector<S2C_HeroRuneCommonInfo> runes;
    const S2C_HeroRuneWearSiteInfo* wearer = package.hero_rune_map.Find(hero);
    if (!wearer) return runes;
    for (const auto& [site, id] : wearer->site_map) {
        if (const S2C_RuneInfo* rune = package.rune_map.Find(id)) {
            runes.push_back({.site = site,
                             .level = rune->level,
                             .buffs = rune->buffs,
                             .baptise_buffs = rune->baptise_buffs});
        }
    }
    return runes;
}

// Gives a sample player's hero the quality that his level takes, and a piece in each place. For other players
// only their equipment is missing, as screens of scripts put it on.
void DressSample(const Asked& owner, S2C_OthersHomeHeroInfo& hero) {
    constexpr int32_t levels_for_each = 4, highest = 12, sites = 2;
    if (!IsSample(owner.player)) return;
    const GvePetConfigVO& things = owner.service.tables.Get<GvePetConfigVO>();
    constexpr int32_t levels_for_a_quality = 10;
    hero.hero_info.quality = std::max(hero.hero_info.level - 1, 0) / levels_for_a_quality;
    const int32_t level = std::min(hero.hero_info.level / levels_for_each, highest);
    for (const auto& [id, piece] : things.gve_new_equip) {
        for (const int32_t place : piece.pos) {
            if (hero.hero_equip_map.Has(place)) continue;
            hero.hero_equip_map[place] = {.id = id};
            hero.hero_cell_level_map[place] = level;
        }
    }
    for (const int32_t id : owner.service.tables.Get<CardConfigVO>().hero_accessories.Keys()) {
        const auto site = static_cast<int32_t>(hero.accessory_infos.size());
        if (site < sites) hero.accessory_infos.push_back({.site = site, .config_id = id, .star = 1});
    }
    for (const int32_t buff : things.trigger_rune) {
        const auto site = static_cast<int32_t>(hero.rune_infos.size()) + 1;
        const int32_t rune_level = WornRunes::LevelAt(owner.Self().character.level, site);
        if (site <= sites) hero.rune_infos.push_back({.site = site, .level = rune_level, .buffs = {buff}});
    }
}

}  // namespace

S2C_OthersHomeHeroInfo ShownHero(const Asked& owner, int32_t id) {
    const Player player = owner.Self();
    const S2C_GveHeroInfo* hero = player.heroes.gve_card_package.Find(id);
    if (!hero) return {};
    const S2C_WingShowInfo wing = WornWings::ShownOn(WornWings::Of(owner), id);
    S2C_OthersHomeHeroInfo shown{
        .hero_info = {.hero_id = id,
                      .level = hero->level,
                      .quality = hero->quality,
                      .is_entity = hero->is_entity,
                      .wear_skin_id = SkinOn(id, *hero)},
        .accessory_infos = WornAccessories::Of(player.accessories, id),
        .soul_info = Souls::Of(owner, owner.player, id),
        .rune_infos = RunesOf(player.runes, id),
        .wing_info = {.wing_id = wing.wing_id, .quality = wing.stamp_quality, .level = wing.stamp_level}};
    DressSample(owner, shown);
    return shown;
}

}  // namespace game
