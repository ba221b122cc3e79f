#include "battle/modes/coop_data.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/rows/start_and_end.h"
#include "battle/modes/wave_core.h"
#include "battle/players/room_players.h"

namespace game {

namespace {

constexpr BattleParts prologue_battle =
    CommonParts<SingleProloguePlayerInGameManager, SinglePrologueGameDataInBattleManager,
                SinglePrologueMakeEnemyManager>(
        InitWaves<SinglePrologueGameDataInBattleManager, SinglePrologueMakeEnemyManager>, WandererDead);

constexpr Settlement prologue_settlement{
    .state = "GAME_STATE_SINGLEPROLOGUE_SETTLEMENT", .holds_lobby_back = true, .holds_captcha_back = true};

constexpr ModeRow Prologue(GameMode mode, std::string_view name) {
    return {.mode = mode,
            .name = name,
            .scene = GameScene::single_prologue_scene,
            .settlement = prologue_settlement,
            .tables = TablesOf<PrologueBattleConfigManager>,
            .recorded = recorded_start<ReadyRoomBattle>,
            .hear_end =
                HearEnd<EVENT_DEFINE::SINGLE_PROLOGUE_BATTLE_RESULT, ResultVerdict<C2S_SendGVEBattleResult>>,
            .more_commands = MoreCommands::none,
            .battle = &prologue_battle};
}
constexpr ModeRow prologue_rows[] = {
    Prologue(GameMode::single_prologue, "single_prologue"),
    Prologue(GameMode::single_prologue_guide, "single_prologue_guide"),
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> prologue = prologue_rows;
}

}  // namespace game
