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
// The one that the player probably wants to fight: that of his last raid, until he has won it, then the first
// that is open and still to be won. Null if the difficulty has none.
const RaidPhases* Next(int32_t difficulty);
// The one that the player looks at.
int32_t Difficulty();
void SetDifficulty(int32_t difficulty);

}  // namespace RaidProgress

}  // namespace game
