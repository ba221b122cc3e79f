#include "battle/commands/command_tables.h"

#include "battle/loop/mode_rows.h"

namespace game {

CommandTable CommandsOf(GameMode mode) {
    const ModeRow* row = FindModeRow(mode);
    return {CommandFamilies(), row ? row->more_commands : 0, ModeFamily::Of(mode)};
}

}  // namespace game
