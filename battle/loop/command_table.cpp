#include "battle/loop/command_table.h"

#include <algorithm>

namespace game {

CommandFunction CommandTable::Find(int32_t code) const {
    for (const Modes modes : {mode_, base_}) {
        const auto row = std::find_if(rows_.begin(), rows_.end(), [&](const CommandRow& candidate) {
            return static_cast<int32_t>(candidate.code) == code && (candidate.modes & modes) != 0;
        });
        if (row != rows_.end()) return row->run;
    }
    return nullptr;
}

int32_t CommandTable::Do(int32_t session_id, std::span<const int32_t> command) const {
    if (command.empty()) return 0;
    const CommandFunction run = Find(command[0]);
    return run ? run(session_id, command.subspan(1)) : 0;
}

}  // namespace game
