#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "battle/players/player_items.h"

namespace game {

class BasicHero;
class PlayerInGameVO;

// What changes when a hero wears an item.
struct EquipmentAdvice {
    // Advice for a free place, or for that of a worse item. Never for that of a better one.
    static EquipmentAdvice For(const PlayerInGameVO& me, const BasicHero& hero,
                               const PlayerInBattleEquipmentVO& item);
    // Advice for the place of `replaced`, which this hero wears.
    static EquipmentAdvice InPlaceOf(const PlayerInGameVO& me, const BasicHero& hero,
                                     const PlayerInBattleEquipmentVO& item, const Equipment& replaced);
    // What an item does for the hero who wears it now.
    static EquipmentAdvice Worn(const BasicHero& hero, const PlayerInBattleEquipmentVO& item);
    // Advice for the hero on the field who gains most by the item.
    static EquipmentAdvice Best(const PlayerInGameVO& me, const PlayerInBattleEquipmentVO& item);

    bool IsPossible() const { return why_not.empty(); }
    bool IsGood() const { return IsPossible() && (has_attributes ? attack > 0 : attack >= 0); }
    // The advice in one line: who wears it, in place of what, and what it adds to his attack.
    std::string Text() const;

    int32_t hero_smid = -1;
    Equipment replaced;           // null: in a free place
    int64_t attack = 0;           // more, or less
    std::string_view why_not;     // the key of a text
    bool has_attributes = false;  // else its worth isn't told by the attack
    bool is_worn = false;
};

}  // namespace game
