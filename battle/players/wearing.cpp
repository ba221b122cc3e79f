/*
 * Judges whether a hero may wear an item and names the text that says why not. WhyNot takes the
 * item's sort, which decides the backpack and the limits that count, and runs its tests in a fixed
 * order: places, an item in the way, smelting points, the hero the item belongs to. The first test
 * that fails gives the answer, so the order decides which reason a player reads. Nothing is stored
 * here: places and points are worked out anew on each call.
 */
#include "battle/players/wearing.h"

#include <algorithm>

#include "battle/combat/heroes/basic_hero.h"
#include "battle/players/player_in_game_vo.h"
#include "battle/players/smelting.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/items/shop_config_manager.h"
#include "config/managers/lobby/system_config_manager.h"

namespace game {

namespace {

constexpr int32_t for_everybody = -1;

}  // namespace

Wearing::Sort Wearing::SortOf(const PlayerInBattleEquipmentVO& item) {
    return item.IsAlchemyEquip() ? Sort::alchemy : Sort::usual;
}

Wearing::Places Wearing::PlacesOf(const BasicHero& hero, Sort sort) {
    if (sort == Sort::usual) return PlacesOf(hero, hero.equip_expand);
    const int32_t all = FieldOf(hero.heroConfigData, &HeroDataVO::alchemy_equip_default);
    return {.most = all, .open = all};
}

// Extra places raise both numbers, but open can't pass most, nor most the general limit. With
// equip_max 4, equip_default 1, two stars and one extra place, most is 5 if the limit allows it,
// and open is 1 + 2 + 1 = 4.
Wearing::Places Wearing::PlacesOf(const BasicHero& hero, int32_t equip_expand) {
    const int32_t of_hero = FieldOf(hero.heroConfigData, &HeroDataVO::equip_max) + equip_expand;
    const int32_t most = std::min(BATTLE_DEFINE::HERO_MAX_EQUIP_NUM, of_hero);
    const int32_t from_star = FieldOf(hero.heroConfigData, &HeroDataVO::equip_default) + hero.star;
    return {.most = most, .open = std::min(from_star + equip_expand, most)};
}

tolvi::FixedArray<Equipment> Wearing::WornBy(const BasicHero& hero, Sort sort) {
    return (sort == Sort::alchemy ? hero.alchemy_equipment_backpack : hero.equipment_backpack)
        .GetReadOnlyArray();
}

bool Wearing::IsFor(const BasicHero& hero, const PlayerInBattleEquipmentVO& item) {
    return item.hero_config_id == for_everybody ||
           (item.hero_config_id == hero.hero_original_id && !hero.is_supper_hero);
}

int32_t Wearing::PointsOf(int32_t equipment_config_id, int32_t level) {
    return ShopConfigManager::Instance().IsSmeltEquip(equipment_config_id)
               ? SystemConfigManager::Instance().GetEquipNeedPoint(level)
               : 0;
}

int32_t Wearing::FreePoints(const PlayerInGameVO& player, const BasicHero& hero) {
    int32_t points = Smelting::PointsOfHeroes(player);
    // What other heroes wear isn't subtracted: this one is measured against the whole sum of
    // Smelting::PointsOfHeroes.
    for (const Equipment& worn : hero.equipment_backpack.GetReadOnlyArray()) {
        points -= PointsOf(worn->equipment_config_id, worn->level);
    }
    return points;
}

std::string_view Wearing::WhyNot(const PlayerInGameVO& player, const BasicHero& hero,
                                 const PlayerInBattleEquipmentVO& item,
                                 const PlayerInBattleEquipmentVO* replaced) {
    const Sort sort = SortOf(item);
    const auto worn = WornBy(hero, sort);
    const Places places = PlacesOf(hero, sort);
    if (!replaced && worn.Count() >= places.most) return "GVE_WARNING_13";
    if (!replaced && worn.Count() >= places.open) return "GVE_WARNING_14";
    // One of a kind. In place of it another level may come.
    const auto is_in_the_way = [&](const Equipment& other) {
        if (sort == Sort::alchemy) return other->equipment_config_id == item.equipment_config_id;
        // Say item 7 at equip_index 3 is to be replaced: item 8 with the same index passes, while
        // 7 itself is still refused.
        const bool makes_room = replaced && other->equipment_config_id == replaced->equipment_config_id &&
                                other->equipment_config_id != item.equipment_config_id;
        return other->equip_index == item.equip_index && !makes_room;
    };
    if (worn.FindIndex(is_in_the_way) != -1) return "GVE_WARNING_15";
    const int32_t points = PointsOf(item.equipment_config_id, item.level);
    // An item that takes no points passes even where the hero has none left.
    if (points > 0 && points > FreePoints(player, hero)) return "SYSTEM_TIPS_603";
    if (item.hero_config_id != for_everybody && item.hero_config_id != hero.hero_original_id) {
        return "GVE_WARNING_16";
    }
    // By now the id fits, so IsFor can fail just for a hero with is_supper_hero set, who is
    // refused items made for his hero_original_id.
    return IsFor(hero, item) ? "" : "GVE_WARNING_26";
}

}  // namespace game
