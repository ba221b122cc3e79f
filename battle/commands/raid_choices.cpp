#include "battle/commands/command_tables.h"
#include "battle/commands/raid_choices_commands.h"

// What the players of a raid decide together.
namespace game {

namespace command_rows {

constexpr CommandRow raid_choices_rows[] = {
    {command::raid_make_cannon_ready_enemy, raid, to_come("RaidMakeCannonReadyEnemy")},
    {command::agree_raid_make_cannon_ready_enemy, raid, to_come("AgreeRaidMakeCannonReadyEnemy")},
    {command::add_debuff_to_boss, raid, to_come("AddDebuffToBoss")},
    {command::raid_update_choose_symbol, raid, to_come("RaidUpdateChooseSymbol")},
    {command::raid_set_effective_damage_type, raid, to_come("RaidSetEffectiveDamageType")},
    {command::raid_set_choose_shield, raid, to_come("RaidSetChooseShield")},
    {command::raid_start_change_shield, raid, to_come("RaidStartChangeChield")},
    {command::raid_change_shield, raid, to_come("RaidChangeChield")},
    {command::accept_available_task, raid, to_come("AcceptAvailableTask")},
    {command::refresh_available_task, raid, to_come("RefreshAvailableTask")},
    {command::raid_l4_p3_vote, raid, to_come("OnL4P3PlayerVote")},
    {command::sync_message, raid, to_come("SyncMessage")},
};
extern const CommandRows raid_choices = raid_choices_rows;

}  // namespace command_rows

}  // namespace game
