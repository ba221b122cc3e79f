#pragma once

#include <cstdint>
#include <optional>
#include <vector>

#include "battle/players/player_items.h"

namespace game {

class PlayerInGameVO;
struct BattleUserDB;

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
};

namespace Smelting {

// The wave from which on this battle offers it; nothing where it doesn't.
std::optional<int32_t> OpensAt(const BattleUserDB& battle);
// The highest levels first for each formula. Better items fill in for what is missing at a lower level.
std::vector<SmeltSynthesisInfo> Candidates(const PlayerInGameVO& me);
// As the battle takes it.
std::vector<int32_t> CommandFor(const SmeltSynthesisInfo& info);
// Points that each hero has for what is smelted.
int32_t PointsOfHeroes(const PlayerInGameVO& me);

}  // namespace Smelting

}  // namespace game
