#include "battle/modes/base_defence_data.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/rows/start_and_end.h"
#include "battle/modes/wave_core.h"
#include "battle/players/tower_players.h"

namespace game {

namespace {

void TowerThreadInit(const BattleStart& start) {
    InitDefence<TowerGameDataInBattleManager, TowerMakeEnemyManager>(start);
    HykesInGameManager::Instance().TowerInitHykes();
    if (auto* players = PlayerInGameManager::GetInstance<TowerPlayerInGameManager>())
        players->CollectionsAddTrigger();
}

constexpr BattleParts tower_battle =
    CommonParts<TowerPlayerInGameManager, TowerGameDataInBattleManager, TowerMakeEnemyManager>(
        TowerThreadInit, AttackerDead);

constexpr Settlement tower_settlement{.state = "GAME_STATE_TOWER_SETTLEMENT"};

constexpr ModeRow tower_rows[] = {
    {.mode = GameMode::tower,
     .name = "tower",
     .scene = GameScene::tower_scene,
     .settlement = tower_settlement,
     .tables = TablesOf<TowerBattleConfigManager>,
     .recorded = recorded_start<ReadyTowerBattle>,
     .hear_end = HearEnd<EVENT_DEFINE::TOWER_BATTLE_RESULT, DefenceVerdict>,
     .more_commands = MoreCommands::none,
     .battle = &tower_battle},
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> tower = tower_rows;
}

}  // namespace game
