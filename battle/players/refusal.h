#pragma once

#include <cstdint>
#include <string_view>

namespace game {

// Why a command has done nothing. What is refused has changed nothing either: no state, no draw, no id.
enum class Refusal : uint8_t {
    none,  // it was done

    // What no screen sends.
    not_in_this_mode,
    incomplete,  // too few numbers
    no_such_player,
    no_such_thing,  // a hero, a pad, a place or an item that isn't there
    not_yours,

    // What players run into.
    no_gold,
    no_soul,
    bench_full,
    backpack_full,
    population_full,
    slots_full,  // of a hero's equipment, or for soul buffs
    highest_level,
    pad_taken,
    not_on_offer,  // or not any more
    too_early,     // it is still cooling down
    not_alike,     // heroes that can't be merged
    already_there,
    shares_full,           // of the team
    not_earned,            // a red hero
    no_ingredients,        // for smelting
    for_another_hero,      // an item
    not_allowed_in_level,  // the level has a condition, or no price for it
};

std::string_view NameOf(Refusal refusal);
// What a player is told who can't pay in this currency (BattleCurrencyType).
Refusal TooPoor(int32_t res_type);

}  // namespace game
