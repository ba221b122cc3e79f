#include "battle/modes/base_defence_data.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/rows/start_and_end.h"
#include "battle/modes/wave_core.h"
#include "battle/players/tower_players.h"

namespace game {

namespace {

void StoneThreadInit(const BattleStart& start) {
    InitDefence<StoneGameDataInBattleManager, StoneMakeEnemyManager>(start);
    if (auto* players = PlayerInGameManager::GetInstance<TowerPlayerInGameManager>())
        players->CollectionsAddTrigger();
}

constexpr BattleParts stone_battle =
    CommonParts<StonePlayerInGameManager, StoneGameDataInBattleManager, StoneMakeEnemyManager>(
        StoneThreadInit, AttackerDead);

constexpr Settlement stone_settlement{.state = "GAME_STATE_STONE_SETTLEMENT"};

constexpr ModeRow stone_rows[] = {
    {.mode = GameMode::stone,
     .name = "stone",
     .scene = GameScene::stone_scene,
     .settlement = stone_settlement,
     .tables = TablesOf<StoneBattleConfigManager>,
     .recorded = recorded_start<ReadyTowerBattle>,
     .hear_end = HearEnd<EVENT_DEFINE::STONE_BATTLE_RESULT, DefenceVerdict>,
     .more_commands = MoreCommands::none,
     .battle = &stone_battle},
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> stone = stone_rows;
}

}  // namespace game
