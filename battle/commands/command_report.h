#pragma once

#include <cstdint>
#include <span>
#include <vector>

#include "base/event.h"
#include "battle/commands/command_table.h"

namespace game {

// A command that a player has given, and what came of it.
struct CommandReport {
    int32_t session_id;
    std::span<const int32_t> command;  // its code, and the numbers behind it
    const CommandTable& table;
    Refusal refusal;

    // The name of the operation; empty for an unknown code.
    std::string_view Name() const {
        const Command* known =
            command.empty() ? nullptr : table.Find(static_cast<FrameSyncActionType>(command[0]));
        return known ? known->name : std::string_view();
    }
};

// Every command of a battle comes by here, done or refused, on the battle's thread.
void ReportCommand(const CommandReport& report);

// For the screens of the player who gave the command.
namespace EVENT_DEFINE {

EVENT(COMMAND_REFUSED, FrameSyncActionType, Refusal)
EVENT(COMMAND_ANSWERED, std::vector<int32_t>)  // done or refused: its code, and the numbers behind it

}  // namespace EVENT_DEFINE

}  // namespace game
