#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/battle_records.h"

// Some commands name what they mean by its place in one of the player's lists: a card on the bench, a gift.
// By the time they arrive, others that were given before may have left something else there.
namespace game::NamedPlaces {

// What lies now in the places that the command names.
std::vector<int32_t> ThingsIn(const D2D_CommondVO& command);
// Whether the earlier one may take or move what the later one means.
bool MayMove(const D2D_CommondVO& earlier, const D2D_CommondVO& later);
// Whether the battle itself is about to move it, before the command can be there.
bool WillMove(const D2D_CommondVO& command);
// Names the places where these things lie now. False when one of them is gone.
bool Follow(D2D_CommondVO& command, const std::vector<int32_t>& things);

}  // namespace game::NamedPlaces
