#include "battle/modes/base_defence_data.h"
#include "battle/modes/hykes_in_game_manager.h"
#include "battle/modes/rows/common_parts.h"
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

constexpr BattleParts battle =
    CommonParts<TowerPlayerInGameManager, TowerGameDataInBattleManager, TowerMakeEnemyManager>(
        TowerThreadInit, AttackerDead);

constexpr Settlement settlement{.state = "GAME_STATE_TOWER_SETTLEMENT"};

constexpr ModeRow rows[] = {
    {.mode = GameMode::tower,
     .name = "tower",
     .scene = GameScene::tower_scene,
     .settlement = settlement,
     .tables = TablesOf<TowerBattleConfigManager>,
     .more_commands = MoreCommands::none,
     .battle = &battle},
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> tower = rows;
}

}  // namespace game
