#include "battle/modes/pve_data.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/rows/start_and_end.h"
#include "battle/modes/wave_core.h"
#include "battle/players/room_players.h"

namespace game {

namespace {

constexpr BattleParts pve_battle =
    CommonParts<PvePlayerInGameManager, PveGameDataInBattleManager, PveMakeEnemyManager>(
        InitWaves<PveGameDataInBattleManager, PveMakeEnemyManager>, WorldBossDead);

constexpr Settlement pve_settlement{.state = "GAME_STATE_PVE_SETTLEMENT", .holds_lobby_back = true};

Verdict BossVerdict(const bool& is_won) {
    return {.result = is_won ? ExitGameType::Win : ExitGameType::Lose};
}

constexpr ModeRow pve_rows[] = {
    {.mode = GameMode::pve,
     .name = "pve",
     .scene = GameScene::pve_scene,
     .settlement = pve_settlement,
     .tables = TablesOf<BossBattleConfigManager>,
     .recorded = recorded_start<ReadyRoomBattle>,
     .hear_end = HearEnd<EVENT_DEFINE::PVE_BATTLE_RESULT, BossVerdict>,
     .more_commands = MoreCommands::none,
     .battle = &pve_battle},
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> pve = pve_rows;
}

}  // namespace game
