#include "battle/commands/command_tables.h"

// The player's own skill.
namespace game {

namespace command_rows {

constexpr CommandRow player_skill_rows[] = {
    {Code::player_use_skill, (coop | versus) & ~bsyz, to_come("PlayerUseSkill")},
};
const CommandRows player_skill = player_skill_rows;

}  // namespace command_rows

}  // namespace game
