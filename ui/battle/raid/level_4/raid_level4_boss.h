#pragma once

#include "engine/math/big_int.h"

namespace game {

class DragonBossHpUI;

// The king of dragons, who has several lives: his bar above the field, and his figure behind it.
namespace RaidLevel4Boss {

// Shows the health of all his lives together, of which each has `of_life`.
void ShowHp(DragonBossHpUI& bar, const engine::BigInt& hp, const engine::BigInt& of_life);
void Open(DragonBossHpUI& bar, const engine::BigInt& total_hp);

// The king appears behind the field, and can be hurt.
void Come();
// The king can't be hurt as long as his clones protect him.
void Protect(bool is_safe);

}  // namespace RaidLevel4Boss

}  // namespace game
