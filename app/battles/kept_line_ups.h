#pragma once

#include <cstdint>
#include <vector>

#include "net/messages/battle_records.h"

namespace game {

// Those whom players had on the field in the story come back there at the start of the next battle; against
// the world boss a button calls them. Main thread only, while there is a battle.

// Whether those who were called back in this frame of the battle stand there by now. Until then the field
// doesn't tell whom the player wants.
bool AreHeroesBack(int32_t called_at);

void KeepStoryLineUp(int32_t battle_level);
// The commands that put them there.
std::vector<D2D_CommondVO> StoryLineUp(int32_t battle_level);

void KeepBossLineUp();
bool HasBossLineUp();
std::vector<D2D_CommondVO> BossLineUp();

}  // namespace game
