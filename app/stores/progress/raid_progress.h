#pragma once

#include <cstdint>
#include <optional>

namespace game {

// A phase of a raid: "raid 4.2" is the third one of level 4.
struct RaidPhaseId {
    int32_t level = 1;
    int32_t phase = 0;
    int32_t difficulty = 1;

    bool operator==(const RaidPhaseId&) const = default;
};

// Which phases of raids the player has won, on this device. They open one after the other, in each
// difficulty, which itself opens with the end of the one before.
namespace RaidProgress {

bool IsWon(const RaidPhaseId& phase);
void Win(const RaidPhaseId& phase);
// What has to be won first; nothing for one that is open.
std::optional<RaidPhaseId> Missing(const RaidPhaseId& phase);
// The one that the player looks at.
int32_t Difficulty();
void SetDifficulty(int32_t difficulty);

}  // namespace RaidProgress

}  // namespace game
