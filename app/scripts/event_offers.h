#pragma once

#include <span>

#include "engine/script/sandbox.h"

namespace game {

// The events of the game, by their names and what they carry, as letters: "i" a whole number, "l" a long one,
// "f" one with a fraction, "b" yes or no, "s" a text.
//
//     Raise("SET_GAME_STATE", "s", "GAME_STATE_MAIL")
//     Listen("UPDATE_REDDOT", "", refresh)
//     Ignore("UPDATE_REDDOT", "", refresh)      -- the same function
//
// A list that none of their events has is an error there, and gets a row here.
extern const std::span<const engine::ScriptOffer> event_offers;

}  // namespace game
