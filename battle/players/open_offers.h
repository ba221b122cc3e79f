#pragma once

#include <vector>

#include "battle/players/player_items.h"

namespace game {

class PlayerInGameVO;

// Those places of the hero shop that the player may use. The last ones are for who holds a card that brings
// them: heroes come there all the same, since every client draws for them.
std::vector<HeroShopVO> OpenOffers(const PlayerInGameVO& player);

}  // namespace game
