#include "battle/modes/endless/endless_data.h"
#include "battle/modes/endless/endless_random_events.h"
#include "battle/modes/endless/endless_skip_waves.h"
#include "battle/modes/endless/endless_waves.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/rows/start_and_end.h"
#include "battle/modes/train_waves.h"
#include "battle/players/endless_players.h"

namespace game {

namespace {

constexpr const BattleManager* endless_managers[] = {
    &battle_manager<EndlessRandomEventsManager>, &battle_manager<EndlessGameDataInBattleManager>,
    &battle_manager<EndlessMakeEnemyManager>, &battle_manager<EndlessSkipWaveManager>};

void InitEndless(const BattleStart& start) {
    EndlessRandomEventsManager::Instance().Init(start.battle_level);
    InitWaves<EndlessGameDataInBattleManager, EndlessMakeEnemyManager>(start);
    EndlessSkipWaveManager::Instance().Init(start.battle_level);
}

constexpr BattleParts endless_battle = [] {
    BattleParts parts =
        CommonParts<EndlessPlayerInGameManager, EndlessGameDataInBattleManager, EndlessMakeEnemyManager>(
            InitEndless, IntruderDead);
    parts.managers = endless_managers;
    return parts;
}();
constexpr BattleParts endless_training =
    CommonParts<EndlessPlayerInGameManager, EndlessGameDataInBattleManager, TrainMakeEnemyManager>(
        InitWaves<EndlessGameDataInBattleManager, TrainMakeEnemyManager>, IntruderDead);

constexpr Settlement endless_settlement{.state = "GAME_STATE_ENDLESS_SETTLEMENT"};

constexpr ModeRow Endless(GameMode mode, std::string_view name, const BattleParts* parts,
                          Modes more_commands = MoreCommands::none) {
    return {.mode = mode,
            .name = name,
            .scene = GameScene::endless_scene,
            .settlement = endless_settlement,
            .tables = TablesOf<EndlessBattleConfigManager>,
            .recorded = recorded_start<ReadyEndlessBattle>,
            .hear_end = HearEnd<EVENT_DEFINE::ENDLESS_BATTLE_RESULT, RoomVerdict<ENDLESS_BATTLE_RESULTVO>>,
            .more_commands = more_commands,
            .battle = parts};
}
constexpr ModeRow endless_rows[] = {
    Endless(GameMode::endless, "endless", &endless_battle),
    Endless(GameMode::endless_replay, "endless_replay", &endless_battle, MoreCommands::endless_replay),
    Endless(GameMode::endless_train, "endless_train", &endless_training, MoreCommands::endless_train),
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> endless = endless_rows;
}

}  // namespace game
