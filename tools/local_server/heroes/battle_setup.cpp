#include "tools/local_server/heroes/battle_setup.h"

#include <algorithm>
#include <functional>
#include <tuple>

#include "config/managers/lookup.h"
#include "config/records/heroes.h"
#include "tools/local_server/collection/collected.h"
#include "tools/local_server/game_service.h"
#include "tools/local_server/heroes/formations.h"
#include "tools/local_server/heroes/souls.h"
#include "tools/local_server/heroes/wearing.h"
#include "tools/local_server/line_ups/line_ups.h"
#include "tools/local_server/preparation/preparation.h"
#include "tools/local_server/star_map/star_map.h"

namespace game {

std::vector<int32_t> BattleSetup::TriggersOf(const ServerTables& tables, int32_t skin) {
    const auto& table = tables.Get<HeroConfigVO>();
    const SkinDataVO* look = FirstWhere(table.skin_list, &SkinDataVO::skin_id, skin);
    const SkinBuffVO* bonus = table.skin_buff.Find(FieldOf(look, &SkinDataVO::skin_trigger_id));
    return bonus ? std::vector{bonus->trigger_id} : std::vector<int32_t>();
}

std::vector<BattleSetup::Hero> BattleSetup::HeroesOf(const Asked& asked) {
    std::vector<Hero> heroes;
    const Player self = asked.Self();
    const ServerTables& tables = asked.service.tables;
    const S2C_WingPackage wings = WornWings::Of(asked);
    auto souls = Souls::InBattle(asked);
    std::vector<S2C_GveEquipBattle> suits;
    for (const int32_t piece : PiecesOf(asked)) suits.push_back({.id = piece, .trigger_id = -1});
    const auto& known = tables.Get<HeroConfigVO>().hero;
    for (const auto& [id, hero] : self.heroes.gve_card_package) {
        const int32_t skin = SkinOn(id, hero);
        heroes.push_back(
            {.id = id,
             .level = hero.level,
             .quality = hero.quality,
             .skin = skin,
             .triggers = TriggersOf(tables, skin),
             .accessories = WornAccessories::BuffsOf(tables, WornAccessories::Of(self.accessories, id)),
             .runes = WornRunes::BuffsOf(tables, self.runes, id),
             .suits = suits,
             .wing = WornWings::ShownOn(wings, id),
             .souls = souls[id]});
    }
    std::ranges::stable_sort(heroes, std::greater(), [&](const Hero& hero) {
        return std::tuple(FieldOf(known.Find(hero.id), &HeroDataVO::colour), hero.quality, hero.level,
                          -hero.id);
    });
    return heroes;
}

BattleSetup BattleSetup::Of(const Asked& asked, GameMode mode, int32_t level) {
    const LineUps own = LineUps::Of(asked);
    BattleSetup setup{.heroes = HeroesOf(asked),
                      .bans = own.Bans(mode, PresetInUse(asked, mode, PRESET_TYPE::BAN_CARD)),
                      .line_up = own.Team(asked, mode, level, PresetInUse(asked, mode, PRESET_TYPE::MY_TEAM)),
                      .talents = LitStars::Of(asked, mode).Levels(),
                      .formulas = FormulasOf(asked),
                      .formations = FormationsOf(asked),
                      .skill = SkillInUse(asked, mode),
                      .pet = {.pet_id = PresetInUse(asked, mode, PRESET_TYPE::PET_SKIN)},
                      .pet_equips = PetAccessoriesInUse(asked, mode),
                      .map_skin = {.id = PresetInUse(asked, mode, PRESET_TYPE::MAP_SKIN)}};
    for (const Hero& hero : setup.heroes) {
        if (hero.souls != S2C_HeroSoulBattleItem()) setup.souls[hero.id] = hero.souls;
        setup.total_quality += hero.quality;
    }
    return setup;
}

std::vector<BattleSetup::Hero> BattleSetup::Fighters(size_t most) const {
    std::vector<Hero> fighters = heroes;
    std::stable_partition(fighters.begin(), fighters.end(),
                          [&](const Hero& hero) { return line_up.Has(hero.id); });
    fighters.resize(std::min(fighters.size(), most));
    return fighters;
}

S2C_BattleHeroInfo BattleSetup::Hero::Info() const {
    return {.id = skin,
            .level = level,
            .quality = quality,
            .property_additions = accessories,
            .rune_property_additions = runes,
            .hero_equip_additions = suits,
            .triggers = triggers,
            .hero_wing_info = wing};
}

S2C_TowerBattleHeroInfo BattleSetup::Hero::InTower(int32_t star) const {
    return {.id = skin,
            .max_level = level,
            .quality = quality,
            .soul_info = souls,
            .property_additions = accessories,
            .star = star,
            .element_card_triggers = triggers};
}

}  // namespace game
