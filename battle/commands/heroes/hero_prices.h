#pragma once

#include <cstdint>

#include "battle/players/player_in_game_vo.h"
#include "config/records/heroes.h"

namespace game {

class BasicHero;

// What heroes cost a player, and what they bring back, in gold. Each mode has its own columns; where it has
// none, heroes are free and worth nothing. A discount of the store makes them worth less, too.
struct HeroPrices {
    static int32_t Purchase(const PlayerInGameVO& player, const HeroDataVO& hero);
    static int32_t SpecialPurchase(const PlayerInGameVO& player, const HeroDataVO& hero);
    // What the table says, without a discount. Team mates pay it to each other.
    static int32_t Listed(const PlayerInGameVO& player, const HeroDataVO& hero);
    // As much as so many of them.
    static int32_t Sale(const PlayerInGameVO& player, const HeroDataVO& hero, int32_t heroes);
    // From the field: whoever has been merged is worth more.
    static int32_t FieldSale(const PlayerInGameVO& player, const BasicHero& hero);
};

}  // namespace game
