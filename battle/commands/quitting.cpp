#include "base/string_data.h"
#include "battle/combat/heroes/pet_manager.h"
#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/commands/actor.h"
#include "battle/commands/command_tables.h"
#include "battle/commands/heroes/hero_field.h"
#include "battle/commands/quitting_commands.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/wave_events.h"
#include "battle/modes/wave_maker.h"
#include "battle/raid/raid_data.h"
#include "config/constants/battle_game_utils.h"

// Players who leave before the end.
namespace game {

namespace InGameShopManager {

namespace {

// The others go on without the player's heroes and enemies.
Refusal LeaveOthers(int32_t session_id) {
    const Actor actor(session_id);
    PlayerInGameManager* players = PlayerInGameManager::Instance();
    if (!actor || !players->player_session_ids.Contains(session_id)) return Refusal::no_such_player;
    const GameMode mode = actor.vo->game_mode;
    BaseGameDataInBattleManager& rules = *BaseGameDataInBattleManager::Of(mode);
    players->PlayerQuitGame(session_id);
    rules.SetEnemyLimit();
    GVESoldierSystem::Instance().PlayerQuitBattle(session_id);
    const auto field = actor.vo->heroInBattleSMID.GetReadOnlyArray();
    for (int32_t i = field.Count() - 1; i >= 0; --i) {
        if (const engine::Shared<BasicHero> hero = actor.OwnHero(field[i])) ClearHeroInBattleVO(actor, *hero);
    }
    PetManager::Instance().UnRegisterSM(session_id);

    EVENT_DEFINE::DELETE_PET_MODEL.Queue(session_id);
    EVENT_DEFINE::BATTLE_TIP_INFO.Queue(
        tolvi::StringData::Instance().GetString("ESC_01", {BattleGameUtils::ClearColor(actor.vo->name)}),
        actor.vo->is_blue_team, 1);
    EVENT_DEFINE::QUIT_GAME.Queue(session_id);
    EVENT_DEFINE::QUIT_GAME_UPDATE_HP.Queue(WaveMaker::Of(mode)->GetFinalBossTotalHP());
    ShowLive(EVENT_DEFINE::COMMON_ANI_EVERYONE_TIPS);
    return Refusal::none;
}

BaseGameDataInBattleManager* RulesOf(int32_t session_id) {
    const Actor actor(session_id);
    return actor ? BaseGameDataInBattleManager::Of(actor.vo->game_mode) : nullptr;
}

}  // namespace

Refusal QuitGame(int32_t session_id) {
    BaseGameDataInBattleManager* rules = RulesOf(session_id);
    if (rules && Actor(session_id).IsLocal()) rules->QuitGame();
    return LeaveOthers(session_id);
}

// The other rooms hear of it, too.
Refusal RaidQuitGame(int32_t session_id) {
    const Refusal refusal = LeaveOthers(session_id);
    if (refusal == Refusal::none) RaidGameDataInBattleManager::Instance().QuitGame(session_id);
    return refusal;
}

// Whoever watches stays until the last one has left.
Refusal EndlessReplayQuitGame(int32_t session_id) {
    const Refusal refusal = LeaveOthers(session_id);
    BaseGameDataInBattleManager* rules = RulesOf(session_id);
    if (rules && PlayerInGameManager::Instance()->GetInGamePlayerCount() == 0) rules->QuitGame();
    return refusal;
}

Refusal SinglePrologueQuitGame(int32_t session_id) {
    BaseGameDataInBattleManager* rules = RulesOf(session_id);
    if (!rules) return Refusal::no_such_player;
    rules->Gameover(false);
    return Refusal::none;
}

}  // namespace InGameShopManager

namespace command_rows {

constexpr CommandRow quitting_rows[] = {
    {command::quit_game, gve | endless | mgve, cmd<&InGameShopManager::QuitGame>},
    {command::quit_game, raid, cmd<&InGameShopManager::RaidQuitGame>},
    {command::quit_game, prologue | jskp, cmd<&InGameShopManager::SinglePrologueQuitGame>},
    {command::quit_game, endless_replay, cmd<&InGameShopManager::EndlessReplayQuitGame>},
};
extern const CommandRows quitting = quitting_rows;

}  // namespace command_rows

}  // namespace game
