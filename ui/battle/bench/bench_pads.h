#pragma once

#include <cstdint>

#include "ui/battle/field/battle_field.h"

// Where on the field heroes of the bench may stand. `slot` is a hero's place on the bench.
namespace game::BenchPads {

// Whether the hero may stand on this pad. With `is_show_tips`, as after a drop, the player is told why not.
bool IsFor(int32_t slot, int32_t pad, bool is_show_tips);
// The pad that the player's line-up has for this hero. Line-ups are made for a single seat; null without a
// place there.
const BattleField::Pad* Planned(int32_t skin);
// The first of the player's own pads: where each player has a part of the field, they follow those of the
// seats before him.
int32_t First();
// Puts the hero onto the pad, if he may stand there; else the player is told why not.
void Place(int32_t slot, int32_t pad);

}  // namespace game::BenchPads
