#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "battle/players/player_items.h"

namespace game {

class BasicHero;
class PlayerInGameVO;

// What comes of it when a hero wears an item.
struct EquipmentAdvice {
    // In a free place, or in that of something worse. Nobody loses a better item by it.
    static EquipmentAdvice For(const PlayerInGameVO& me, const BasicHero& hero,
                               const PlayerInBattleEquipmentVO& item);
    // In the place of this very item of his.
    static EquipmentAdvice InPlaceOf(const PlayerInGameVO& me, const BasicHero& hero,
                                     const PlayerInBattleEquipmentVO& item, const Equipment& replaced);
    // What it does for him now.
    static EquipmentAdvice Worn(const BasicHero& hero, const PlayerInBattleEquipmentVO& item);
    // For whoever on the field gains most by it.
    static EquipmentAdvice Best(const PlayerInGameVO& me, const PlayerInBattleEquipmentVO& item);

    bool IsPossible() const { return why_not.empty(); }
    bool IsGood() const { return IsPossible() && (has_attributes ? attack > 0 : attack >= 0); }
    // In one line: who, in place of what, and what it adds to his attack.
    std::string Text() const;

    int32_t hero_smid = -1;
    Equipment replaced;           // null: in a free place
    int64_t attack = 0;           // more, or less
    std::string_view why_not;     // the key of a text
    bool has_attributes = false;  // else its worth isn't told by the attack
    bool is_worn = false;
};

}  // namespace game
