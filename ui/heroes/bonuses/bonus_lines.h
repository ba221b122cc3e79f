#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "engine/math/fixed.h"

namespace game {

struct HeroSoulInfo;

// What buffs of one kind come to.
struct BonusLine {
    engine::Fixed buff_value;
    bool is_number = false;    // else percent
    int32_t trigger_type = 0;  // a TriggerBuffType
};
using HeroSoulBuffInfoVO = BonusLine;
using EquipBasePropertyData = BonusLine;

// All that something gives a hero: a line for each kind of buff, in the order in which they came.
//
//     detail->SetData(BonusLines::OfAccessories(hero), {});
class BonusLines {
  public:
    // What is of the same kind adds up, and counts as the first of it.
    void Add(const std::vector<int32_t>& trigger_types, const engine::Fixed& value, bool is_number);
    // All that it gives whoever wears it.
    void AddAccessory(int32_t config_id, int32_t star);
    void AddRune(int32_t level, const std::vector<int32_t>& buffs);
    const std::vector<BonusLine>& All() const { return lines_; }

    // Of the player's own heroes.
    static BonusLines OfAccessories(int32_t hero);
    static BonusLines OfRunes(int32_t hero);
    static BonusLines OfSouls(int32_t hero);       // by themselves
    static BonusLines OfSoulsDrawn(int32_t hero);  // by the buffs in their places
    // Of anybody's, whose level counts from 1. Null: nothing has been done with them.
    static BonusLines OfSouls(int32_t hero, int32_t level, const HeroSoulInfo* info);
    static BonusLines OfSoulsDrawn(const HeroSoulInfo* info);
    // Of what his pets wear, by the number of the set.
    static BonusLines OfPetAccessories(int32_t suit);

  private:
    std::vector<BonusLine> lines_;
};

// Buffs of pets' equipment that are for heroes of one style add up by it, too.
struct EquipTagPropertyPair {
    EquipTagPropertyPair(int32_t tag, std::vector<int32_t> trigger_types, int32_t buff_id);

    int32_t tag;                         // of heroes
    std::vector<int32_t> propertyTypes;  // sorted
    int32_t templateBuffid;              // of the first one, which says how the sum is written

    bool operator==(const EquipTagPropertyPair& other) const {
        return tag == other.tag && propertyTypes == other.propertyTypes;
    }
};
// The line that tells of them; the value is in ten-thousandths unless it's a plain number.
std::string TagPropertyToDesc(const EquipTagPropertyPair& key, const engine::Fixed& value);
// The same of a single buff of equipment.
std::string ExtraPropertyToDesc(int32_t buff, const engine::Fixed& value);

}  // namespace game
