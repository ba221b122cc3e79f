#pragma once

#include <cstdint>

#include "ui/battle/field/battle_field.h"

// Where on the field those of the bench may stand. Each is named by his place there.
namespace game::BenchPads {

// Asked at a drop it tells the player why not.
bool IsFor(int32_t slot, int32_t pad, bool is_show_tips);
// Where the player wants him by his line-up, which is made for a single seat; null without a place there.
const BattleField::Pad* Planned(int32_t skin);
// The best one for him that is free: in the middle of the field enemies pass most often. -1 without one.
int32_t Best(int32_t slot);
// Puts him there, if he may stand there; else the player is told why not.
void Place(int32_t slot, int32_t pad);

}  // namespace game::BenchPads
