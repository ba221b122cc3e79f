#include "battle/combat/soldiers/siege_soldier_systems.h"
#include "battle/modes/jskp/jskp_data.h"
#include "battle/modes/jskp/jskp_waves.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/rows/start_and_end.h"
#include "battle/players/jskp_players.h"

namespace game {

namespace {

// What follows from a death says the soldier system.
constexpr BattleParts jskp_battle =
    CommonParts<JSKPPlayerInGameManager, JSKPGameDataInBattleManager, JSKPMakeEnemyManager>(
        InitWaves<JSKPGameDataInBattleManager, JSKPMakeEnemyManager>, nullptr,
        siege_frame<JSKPSoldierSystem>);

constexpr Settlement jskp_settlement{.state = "GAME_STATE_JSKP_SETTLEMENT"};

constexpr ModeRow jskp_rows[] = {
    {.mode = GameMode::jskp,
     .name = "jskp",
     .scene = GameScene::jskp_scene,
     .settlement = jskp_settlement,
     .tables = TablesOf<JSKPBattleConfigManager>,
     .recorded = recorded_start<ReadyJskpBattle>,
     .hear_end = HearEnd<EVENT_DEFINE::JSKP_BATTLE_RESULT, ResultVerdict<C2S_SendGVEBattleResult>>,
     .more_commands = MoreCommands::none,
     .battle = &jskp_battle},
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> jskp = jskp_rows;
}

}  // namespace game
