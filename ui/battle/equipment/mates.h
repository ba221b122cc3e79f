#pragma once

#include <cstdint>
#include <functional>
#include <vector>

#include "battle/players/player_items.h"

// The players who fight beside this one, and what he leaves to them. EquipShareUI shows it.
namespace game::Mates {

// Whether there is anybody to share with.
bool CanShare();
// Whether another item can be left to the mates.
bool HasRoom();
// Leaves items of the backpack to the mates, as many as there is room for.
bool Share(const std::vector<Equipment>& items);
// Leaves the hero in this place of the bench to the mates.
bool ShareHero(int32_t slot);
// Whether a mate's hero may come to the player, who is told why not.
bool CheckRedCardValidation(int32_t skin);
// Takes a hero whom a mate has left. In a raid heroes are short: one whom the player hasn't brought himself
// may be of no use to him, so he is asked before.
void Take(int32_t skin, const std::function<void()>& take);

}  // namespace game::Mates
