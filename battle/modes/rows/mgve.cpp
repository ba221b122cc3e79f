#include "battle/modes/coop_data.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/rows/start_and_end.h"
#include "battle/modes/wave_core.h"
#include "battle/players/room_players.h"
#include "battle/robots/gve_robot_manager.h"

namespace game {

namespace {

constexpr const BattleManager* mgve_managers[] = {&battle_manager<MGveGameDataInBattleManager>,
                                                  &battle_manager<MGVEMakeEnemyManager>,
                                                  &battle_manager<GveRobotManager>};

void InitMGve(const BattleStart& start) {
    InitWaves<MGveGameDataInBattleManager, MGVEMakeEnemyManager>(start);
    GveRobotManager::Instance().Init(BattleUserDBManager::Instance().userDB.sites);
}

constexpr BattleParts mgve_battle = [] {
    BattleParts parts =
        CommonParts<MGvePlayerInGameManager, MGveGameDataInBattleManager, MGVEMakeEnemyManager>(InitMGve,
                                                                                                ScorerDead);
    parts.managers = mgve_managers;
    parts.has_robot_queue = true;
    return parts;
}();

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
