#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "battle/players/player_items.h"

namespace game {

class PlayerInGameVO;
struct BattleUserDB;
struct D2D_CommondVO;

// An item of the player, and who wears it.
struct SynthesisEquipInfo {
    Equipment item;
    int32_t hero_smid = -1;  // -1: it's in the backpack

    bool operator==(const SynthesisEquipInfo&) const = default;
};

// What a formula could make of the player's items.
struct SmeltSynthesisInfo {
    int32_t equip_config_id = -1;
    int32_t formula_id = -1;
    std::vector<SynthesisEquipInfo> equip_list;  // those that he has for it, one of a kind
    bool is_can_synthesis = false;
    SynthesisEquipInfo base = {};  // the item that was looked at: who wears it also wears what comes of it
};

namespace Smelting {

// The wave from which on this battle offers it; nothing where it doesn't.
std::optional<int32_t> OpensAt(const BattleUserDB& battle);
// The highest levels first for each formula. Better items fill in for what is missing at a lower level.
std::vector<SmeltSynthesisInfo> CanComposeFormulaList(const PlayerInGameVO& me);
// All formulas that take this very item, those that the player knows first. The others come from the
// backpack.
std::vector<SmeltSynthesisInfo> With(const PlayerInGameVO& me, const SynthesisEquipInfo& base);
// As the battle takes it.
D2D_CommondVO CommandFor(const SmeltSynthesisInfo& info);
// Points that each hero has for what is smelted.
int32_t PointsOfHeroes(const PlayerInGameVO& me);

}  // namespace Smelting

}  // namespace game
