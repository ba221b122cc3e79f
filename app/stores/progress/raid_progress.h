#pragma once

#include <cstdint>

#include "config/records/raid.h"

namespace game {

// Which phases of raids the player has won, as the server tells.
namespace RaidProgress {

bool IsWon(const RaidPhases& phase);
// Whether its items have been won today. They come once a day.
bool IsEmptied(const RaidPhases& phase);
// What has to be won first; null for one that is open.
const RaidPhases* Missing(const RaidPhases& phase);
// The one that the player looks at.
int32_t Difficulty();
void SetDifficulty(int32_t difficulty);

}  // namespace RaidProgress

}  // namespace game
