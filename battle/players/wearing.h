#pragma once

#include <cstdint>
#include <string_view>

#include "base/fixed_array.h"
#include "battle/players/player_items.h"

namespace game {

class BasicHero;
class PlayerInGameVO;

// What heroes may wear. Screens ask the same as the battle, so they offer nothing that it refuses.
namespace Wearing {

// Each has places of its own.
enum class Sort : uint8_t { usual, alchemy };
Sort SortOf(const PlayerInBattleEquipmentVO& item);

struct Places {
    int32_t most = 0;  // with all stars
    int32_t open = 0;
};
Places PlacesOf(const BasicHero& hero, Sort sort = Sort::usual);
// If it had so many more places than others.
Places PlacesOf(const BasicHero& hero, int32_t equip_expand);

tolvi::FixedArray<Equipment> WornBy(const BasicHero& hero, Sort sort);

// Whether it's for everybody, or for this hero, who wears a single one of that kind.
bool IsFor(const BasicHero& hero, const PlayerInBattleEquipmentVO& item);

// Smelted items take points, and each hero has so many left.
int32_t FreePoints(const PlayerInGameVO& player, const BasicHero& hero);
int32_t PointsOf(int32_t equipment_config_id, int32_t level);  // 0: not smelted, or of a low level

// Why the hero can't wear it in place of this item of his, or in a free place (null). It's the key of a text,
// or empty when he can.
std::string_view WhyNot(const PlayerInGameVO& player, const BasicHero& hero,
                        const PlayerInBattleEquipmentVO& item, const PlayerInBattleEquipmentVO* replaced);

}  // namespace Wearing

}  // namespace game
