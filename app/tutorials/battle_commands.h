#pragma once

#include <cstdint>
#include <string>

namespace game {

// What becomes of a command in a battle's step.
enum class CommandFate : uint8_t {
    Unknown,  // whoever draws the step may know it
    Done,
    Seen,       // done, and the player sees that
    AlsoDrawn,  // done, and there is something of it to be drawn, too
};

// Does what the steps of battles say, by the word that the id of the command begins with. The commands of the
// prologue's levels stand in a table of their own.
CommandFate RunBattleCommand(const std::string& id, bool is_prologue);

}  // namespace game
