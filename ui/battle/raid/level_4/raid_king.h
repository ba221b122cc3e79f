#pragma once

#include "engine/math/big_int.h"

namespace game {

class DragonBossHpUI;

// The king of dragons, who has several lives: his bar above the field, and himself behind it.
namespace RaidKing {

// His health of all lives together, of so much for each.
void ShowHp(DragonBossHpUI& bar, const engine::BigInt& hp, const engine::BigInt& of_life);
void Open(DragonBossHpUI& bar, const engine::BigInt& total_hp);

// Is behind the field, and can be hurt.
void Come();
// While his clones protect him.
void Protect(bool is_safe);

}  // namespace RaidKing

}  // namespace game
