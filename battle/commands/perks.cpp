#include "battle/commands/command_tables.h"
#include "battle/commands/final_rewards.h"
#include "battle/commands/perks_commands.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/pvp_random_events.h"

// What players choose for themselves: perks, blessings, cards, and a reward near the end of a duel.
namespace game {

namespace command_rows {

constexpr CommandRow perks_rows[] = {
    {command::hykes_select, coop | versus, cmd<&HykesInGameManager::ChooseHykes>},
    {command::final_reward_select, versus, cmd<&InGameShopManager::FinalRewardChoose>},
    {command::god_bless_select, pvp, cmd<&PvpRandomEventsManager::ChooseGodBless>},
    {command::card_pool_select, pvp, cmd<&PvpRandomEventsManager::ChooseCardPool>},
};
extern const CommandRows perks = perks_rows;

}  // namespace command_rows

}  // namespace game
