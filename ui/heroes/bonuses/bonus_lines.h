#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/math/fixed.h"

namespace game {

struct HeroSoulInfo;

// The sum of all buffs of one kind.
struct BonusLine {
    engine::Fixed buff_value;
    bool is_number = false;    // else percent
    int32_t trigger_type = 0;  // a TriggerBuffType
};
using HeroSoulBuffInfoVO = BonusLine;
using EquipBasePropertyData = BonusLine;

// The sum of what something gives a hero: a line for each kind of buff, in the order in which they were
// added.
//
//     detail->SetData(BonusLines::OfAccessories(hero), {});
class BonusLines {
  public:
    // Adds a buff. One of the same kind as an earlier one is added to that line.
    void Add(const std::vector<int32_t>& trigger_types, const engine::Fixed& value, bool is_number);
    // Adds what an accessory gives at this star, or a rune at this level.
    void AddAccessory(int32_t config_id, int32_t star);
    void AddRune(int32_t level, const std::vector<int32_t>& buffs);
    const std::vector<BonusLine>& All() const { return lines_; }

    // What the player's own hero gets.
    static BonusLines OfAccessories(int32_t hero);
    static BonusLines OfRunes(int32_t hero);
    static BonusLines OfSouls(int32_t hero);       // by themselves
    static BonusLines OfSoulsDrawn(int32_t hero);  // by the buffs in their places
    // What anybody's hero gets; `level` counts from 1. A null `info` means that nothing has been done with
    // his souls.
    static BonusLines OfSouls(int32_t hero, int32_t level, const HeroSoulInfo* info);
    static BonusLines OfSoulsDrawn(const HeroSoulInfo* info);
    // What the accessories of pets give, by the number of their set.
    static BonusLines OfPetAccessories(int32_t suit);

  private:
    std::vector<BonusLine> lines_;
};

// The key by which buffs of pets' equipment for heroes of one style are added up.
struct EquipTagPropertyPair {
    EquipTagPropertyPair(int32_t tag, std::vector<int32_t> trigger_types, int32_t buff_id);

    int32_t tag;                         // of heroes
    std::vector<int32_t> propertyTypes;  // sorted
    int32_t templateBuffid;              // of the first one, which says how the sum is written

    bool operator==(const EquipTagPropertyPair& other) const {
        return tag == other.tag && propertyTypes == other.propertyTypes;
    }
};
// The line about such a sum. `value` is in ten-thousandths, unless it's a plain number.
std::string TagPropertyToDesc(const EquipTagPropertyPair& key, const engine::Fixed& value);
// The line about a single buff of equipment.
std::string ExtraPropertyToDesc(int32_t buff, const engine::Fixed& value);

}  // namespace game
