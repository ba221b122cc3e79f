#include "battle/modes/coop_data.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/wave_core.h"
#include "battle/players/room_players.h"

namespace game {

namespace {

constexpr BattleParts battle =
    CommonParts<MGvePlayerInGameManager, MGveGameDataInBattleManager, MGVEMakeEnemyManager>(
        InitWaves<MGveGameDataInBattleManager, MGVEMakeEnemyManager>, ScorerDead);

constexpr Settlement settlement{
    .state = "GAME_STATE_MGVE_SETTLEMENT", .holds_lobby_back = true, .holds_captcha_back = true};

constexpr ModeRow rows[] = {
    {.mode = GameMode::mgve,
     .name = "mgve",
     .scene = GameScene::mgve_scene,
     .settlement = settlement,
     .tables = TablesOf<MgveBattleConfigManager>,
     .more_commands = MoreCommands::none,
     .battle = &battle},
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> mgve = rows;
}

}  // namespace game
