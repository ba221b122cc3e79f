#pragma once

#include <cstdint>
#include <vector>

#include "battle/commands/refusal.h"

namespace game::InGameShopManager {

// What the steps of tutorials and guides do for a player: just what they say, without the usual tests.
Refusal TutorialSetGold(int32_t session_id, int32_t count);
Refusal TutorialSetSoul(int32_t session_id, int32_t count);
Refusal TutorialSetPopulation(int32_t session_id, int32_t count);  // the level
// A challenge that costs what it does, but never has to cool down.
Refusal TutorialGveChanllenge(int32_t session_id, int32_t type);
// These heroes come into the shop, for the price of a draw: that of the player, or of a companion of his.
Refusal TutorialMakeHeroShop(int32_t session_id, int32_t target_session_id,
                             const std::vector<int32_t>& heros_id);
// On the first of these pads that is free.
Refusal GuideMakeHero(int32_t session_id, int32_t skin_id, int32_t star,
                      const std::vector<int32_t>& ditailist);
// A hero as a reward, to be taken later.
Refusal GuideMakeTaskHero(int32_t session_id, int32_t hero_id);
Refusal GuideReceiveTaskHero(int32_t session_id, int32_t hero_index);

}  // namespace game::InGameShopManager
