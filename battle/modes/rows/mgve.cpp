#include "battle/modes/coop_data.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/rows/start_and_end.h"
#include "battle/modes/wave_core.h"
#include "battle/players/room_players.h"

namespace game {

namespace {

constexpr BattleParts mgve_battle =
    CommonParts<MGvePlayerInGameManager, MGveGameDataInBattleManager, MGVEMakeEnemyManager>(
        InitWaves<MGveGameDataInBattleManager, MGVEMakeEnemyManager>, ScorerDead);

constexpr Settlement mgve_settlement{
    .state = "GAME_STATE_MGVE_SETTLEMENT", .holds_lobby_back = true, .holds_captcha_back = true};

constexpr ModeRow mgve_rows[] = {
    {.mode = GameMode::mgve,
     .name = "mgve",
     .scene = GameScene::mgve_scene,
     .settlement = mgve_settlement,
     .tables = TablesOf<MgveBattleConfigManager>,
     .recorded = recorded_start<ReadyRoomBattle>,
     .hear_end = HearEnd<EVENT_DEFINE::GVE_BATTLE_RESULT, RoomVerdict<GVE_BATTLE_RESULTVO>>,
     .more_commands = MoreCommands::none,
     .battle = &mgve_battle},
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> mgve = mgve_rows;
}

}  // namespace game
