#include "battle/modes/pve_data.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/wave_core.h"
#include "battle/players/room_players.h"

namespace game {

namespace {

constexpr BattleParts battle =
    CommonParts<PvePlayerInGameManager, PveGameDataInBattleManager, PveMakeEnemyManager>(
        InitWaves<PveGameDataInBattleManager, PveMakeEnemyManager>, WorldBossDead);

constexpr Settlement settlement{.state = "GAME_STATE_PVE_SETTLEMENT", .holds_lobby_back = true};

constexpr ModeRow rows[] = {
    {.mode = GameMode::pve,
     .name = "pve",
     .scene = GameScene::pve_scene,
     .settlement = settlement,
     .tables = TablesOf<BossBattleConfigManager>,
     .more_commands = MoreCommands::none,
     .battle = &battle},
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> pve = rows;
}

}  // namespace game
