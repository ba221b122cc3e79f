#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/souls.h"
#include "tools/local_server/heroes/wearing.h"
#include "tools/local_server/homes/homes.h"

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

}  // namespace

S2C_OthersHomeHeroInfo ShownHero(const Asked& owner, int32_t id) {
    const Player player = owner.Self();
    const S2C_GveHeroInfo* hero = player.heroes.gve_card_package.Find(id);
    if (!hero) return {};
    const S2C_WingShowInfo wing = WornWings::ShownOn(WornWings::Of(owner), id);
    return {.hero_info = {.hero_id = id,
                          .level = hero->level,
                          .quality = hero->quality,
                          .is_entity = hero->is_entity,
                          .wear_skin_id = hero->wear_skin_id > 0 ? hero->wear_skin_id : id},
            .accessory_infos = WornAccessories::Of(player.accessories, id),
            .soul_info = Souls::Of(owner, owner.player, id),
            .rune_infos = RunesOf(player.runes, id),
            .wing_info = {.wing_id = wing.wing_id, .quality = wing.stamp_quality, .level = wing.stamp_level}};
}

}  // namespace game
