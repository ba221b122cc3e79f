#include "battle/commands/command_tables.h"

// What the players of a raid decide together.
namespace game {

namespace command_rows {

constexpr CommandRow raid_choices_rows[] = {
    {Code::raid_make_cannon_ready_enemy, raid, to_come("RaidMakeCannonReadyEnemy")},
    {Code::agree_raid_make_cannon_ready_enemy, raid, to_come("AgreeRaidMakeCannonReadyEnemy")},
    {Code::add_debuff_to_boss, raid, to_come("AddDebuffToBoss")},
    {Code::raid_update_choose_symbol, raid, to_come("RaidUpdateChooseSymbol")},
    {Code::raid_set_effective_damage_type, raid, to_come("RaidSetEffectiveDamageType")},
    {Code::raid_set_choose_shield, raid, to_come("RaidSetChooseShield")},
    {Code::raid_start_change_shield, raid, to_come("RaidStartChangeChield")},
    {Code::raid_change_shield, raid, to_come("RaidChangeChield")},
    {Code::accept_available_task, raid, to_come("AcceptAvailableTask")},
    {Code::refresh_available_task, raid, to_come("RefreshAvailableTask")},
    {Code::raid_l4_p3_vote, raid, to_come("OnL4P3PlayerVote")},
    {Code::sync_message, raid, to_come("SyncMessage")},
};
const CommandRows raid_choices = raid_choices_rows;

}  // namespace command_rows

}  // namespace game
