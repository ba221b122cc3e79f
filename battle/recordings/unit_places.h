#pragma once

#include "net/messages/battle_records.h"

namespace game {

// Ids change whenever tables do. So recorded commands name a player's own heroes and items by their places,
// on the field and in the backpack: -2 is the first one, -3 the second... These turn the one into the other,
// in the battle's world and before the frame of the command is played.
namespace UnitPlaces {

void IntoIds(D2D_PlayerActionsVO& action);
void FromIds(D2D_PlayerActionsVO& action);

}  // namespace UnitPlaces

}  // namespace game
