#include "battle/loop/battle_game_event_manager.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/rows/start_and_end.h"
#include "battle/players/raid_players.h"
#include "battle/raid/raid_data.h"
#include "battle/raid/raid_events.h"
#include "battle/raid/raid_sync.h"
#include "battle/raid/raid_waves.h"
#include "battle/robots/gve_robot_manager.h"

namespace game {

namespace {

constexpr const BattleManager* raid_managers[] = {
    &battle_manager<RaidGameDataInBattleManager>, &battle_manager<RaidSyncMeaasgeManager>,
    &battle_manager<RaidMakeEnemyManager>, &battle_manager<BattleGameEventManager>,
    &battle_manager<GveRobotManager>};

void InitRaid(const BattleStart& start) {
    const BattleUserDB& battle = BattleUserDBManager::Instance().userDB;
    const RaidRoom room{.level = battle.level,
                        .phase = battle.phase,
                        .difficulty = battle.difficulty,
                        .room_index = battle.room_index,
                        .room_states = battle.room_states};
    RaidGameDataInBattleManager::Instance().Init(start, room);
    RaidSyncMeaasgeManager::Instance().Init(room);
    RaidMakeEnemyManager::Instance().Init(start);
    BattleGameEventManager::Instance().Init(start.game_mode);
    GveRobotManager::Instance().Init(battle.sites);
}

constexpr BattleParts raid_battle = [] {
    BattleParts parts =
        CommonParts<RaidPlayerInGameManager, RaidGameDataInBattleManager, RaidMakeEnemyManager>(InitRaid,
                                                                                                RaiderDead);
    parts.managers = raid_managers;
    parts.has_robot_queue = true;
    return parts;
}();

constexpr Settlement raid_settlement{.state = "GAME_STATE_RAID_SETTLEMENT"};

constexpr ModeRow raid_rows[] = {
    {.mode = GameMode::raid,
     .name = "raid",
     .scene = GameScene::raid_scene,
     .settlement = raid_settlement,
     .tables = TablesOf<RaidBattleConfigManager>,
     .recorded = recorded_start<ReadyRaidBattle>,
     .hear_end = HearEnd<EVENT_DEFINE::RAID_BATTLE_RESULT, ResultVerdict<C2S_RaidBattleResult>>,
     .more_commands = MoreCommands::none,
     .battle = &raid_battle},
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> raid = raid_rows;
}

}  // namespace game
