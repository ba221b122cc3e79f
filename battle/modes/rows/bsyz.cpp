#include "battle/combat/soldiers/siege_soldier_systems.h"
#include "battle/modes/bsyz/bsyz_data.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/rows/start_and_end.h"
#include "battle/modes/train_waves.h"
#include "battle/players/room_players.h"

namespace game {

namespace {

// What follows from a death says the soldier system.
template <class Waves>
inline constexpr BattleParts bsyz_battle =
    CommonParts<BSYZPlayerInGameManager, BSYZGameDataInBattleManager, Waves>(
        InitWaves<BSYZGameDataInBattleManager, Waves>, nullptr, siege_frame<BSYZSoldierSystem>);

constexpr Settlement bsyz_settlement{.state = "GAME_STATE_BSYZ_SETTLEMENT"};

constexpr ModeRow Bsyz(GameMode mode, std::string_view name, const BattleParts& parts,
                       Modes more_commands = MoreCommands::none) {
    return {.mode = mode,
            .name = name,
            .scene = GameScene::bsyz_scene,
            .settlement = bsyz_settlement,
            .tables = TablesOf<BSYZBattleConfigManager>,
            .recorded = recorded_start<ReadyBsyzBattle>,
            .hear_end = HearEnd<EVENT_DEFINE::BSYZ_BATTLE_RESULT, ResultVerdict<C2S_WinOrDieBattleResult>>,
            .more_commands = more_commands,
            .battle = &parts};
}
constexpr ModeRow bsyz_rows[] = {
    Bsyz(GameMode::bsyz, "bsyz", bsyz_battle<BSYZMakeEnemyManager>),
    Bsyz(GameMode::bsyz_train, "bsyz_train", bsyz_battle<TrainMakeEnemyManager>, MoreCommands::bsyz_train),
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> bsyz = bsyz_rows;
}

}  // namespace game
