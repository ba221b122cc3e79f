#include "battle/commands/actor.h"
#include "battle/commands/command_tables.h"
#include "battle/modes/battle_data.h"

// Players who leave before the end.
namespace game {

namespace InGameShopManager {

Refusal SinglePrologueQuitGame(int32_t session_id) {
    const Actor actor(session_id);
    if (!actor) return Refusal::no_such_player;
    BattleData* rules = BattleData::Of(actor.vo->game_mode);
    if (!rules) return Refusal::not_in_this_mode;
    rules->Gameover(false);
    return Refusal::none;
}

}  // namespace InGameShopManager

namespace command_rows {

constexpr CommandRow quitting_rows[] = {
    {Code::quit_game, gve, to_come("QuitGame")},
    {Code::quit_game, endless, to_come("EndlessQuitGame")},
    {Code::quit_game, mgve, to_come("MGveQuitGame")},
    {Code::quit_game, raid, to_come("RaidQuitGame")},
    {Code::quit_game, prologue, cmd<&InGameShopManager::SinglePrologueQuitGame>},
    {Code::quit_game, jskp, to_come("JSKPQuitGame")},
    {Code::quit_game, endless_replay, to_come("EndlessReplayQuitGame")},
};
const CommandRows quitting = quitting_rows;

}  // namespace command_rows

}  // namespace game
