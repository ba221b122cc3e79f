#include "battle/commands/command_tables.h"
#include "battle/modes/hykes_in_game_manager.h"

// What players choose for themselves: perks, blessings, cards, and what the winner of a duel may take.
namespace game {

namespace command_rows {

constexpr CommandRow perks_rows[] = {
    {Code::hykes_select, coop | versus, cmd<&HykesInGameManager::ChooseHykes>},
    {Code::final_reward_select, pvp, to_come("FinalRewardChoose")},
    {Code::final_reward_select, angels, to_come("AngleAndDemonFinalRewardChoose")},
    {Code::god_bless_select, pvp, to_come("ChooseGodBless")},
    {Code::card_pool_select, pvp, to_come("ChooseCardPool")},
};
const CommandRows perks = perks_rows;

}  // namespace command_rows

}  // namespace game
