#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

#include "app/tutorials/step_words.h"

namespace game {

class PlayerInGameVO;

// The player whom the steps of battles teach. Null outside of battles.
const PlayerInGameVO* LessonPlayer();
// What they call resources: 0 is gold, 1 souls and 2 the level of the population. 0 of any other kind.
int32_t ResourceOf(const PlayerInGameVO& player, int32_t kind);

// The latest wave, and the frame in which it began.
struct WaveClock {
    int32_t wave = -1, began = -1;
};

// What the steps of battles ask about the battle and its own player, by their words: {"hero_star", {"603600",
// "2"}}. Nothing for a word that isn't about them. Without a player it's false.
std::optional<bool> BattleFact(std::string_view word, const StepValues& values, const WaveClock& clock);

// Whether one of these heroes, or all of them, sit on the player's bench, or are wished for.
bool HasOnBench(const StepValues& heroes, bool needs_all);
bool WishesFor(const StepValues& heroes, bool needs_all);

}  // namespace game
