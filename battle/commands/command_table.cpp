#include "battle/commands/command_table.h"

#include <algorithm>

namespace game {

const Command* CommandTable::Find(FrameSyncActionType code) const {
    for (const Modes modes : {mode_, base_}) {
        for (const CommandRows* rows : tables_) {
            const auto row = std::find_if(rows->begin(), rows->end(), [&](const CommandRow& candidate) {
                return candidate.code == code && (candidate.modes & modes) != 0;
            });
            if (row != rows->end()) return &row->command;
        }
    }
    return nullptr;
}

Refusal CommandTable::Do(int32_t session_id, std::span<const int32_t> command) const {
    if (command.empty()) return Refusal::incomplete;
    const Command* known = Find(static_cast<FrameSyncActionType>(command[0]));
    if (!known) return Refusal::not_in_this_mode;
    return known->run(session_id, command.subspan(1));
}

}  // namespace game
