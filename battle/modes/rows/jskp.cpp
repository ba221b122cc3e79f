#include "battle/combat/soldiers/siege_soldier_systems.h"
#include "battle/modes/jskp/jskp_data.h"
#include "battle/modes/jskp/jskp_waves.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/players/jskp_players.h"

namespace game {

namespace {

// What follows from a death says the soldier system.
constexpr BattleParts battle =
    CommonParts<JSKPPlayerInGameManager, JSKPGameDataInBattleManager, JSKPMakeEnemyManager>(
        InitWaves<JSKPGameDataInBattleManager, JSKPMakeEnemyManager>, nullptr,
        siege_frame<JSKPSoldierSystem>);

constexpr Settlement settlement{.state = "GAME_STATE_JSKP_SETTLEMENT"};

constexpr ModeRow rows[] = {
    {.mode = GameMode::jskp,
     .name = "jskp",
     .scene = GameScene::jskp_scene,
     .settlement = settlement,
     .tables = TablesOf<JSKPBattleConfigManager>,
     .more_commands = MoreCommands::none,
     .battle = &battle},
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> jskp = rows;
}

}  // namespace game
