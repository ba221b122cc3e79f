#include "battle/modes/base_defence_data.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/rows/start_and_end.h"
#include "battle/modes/wave_core.h"
#include "battle/players/room_players.h"

namespace game {

namespace {

constexpr BattleParts story_battle =
    CommonParts<StoryPlayerInGameManager, StoryGameDataInBattleManager, StoryMakeEnemyManager>(
        InitDefence<StoryGameDataInBattleManager, StoryMakeEnemyManager>, AttackerDead);

constexpr Settlement story_settlement{.state = "GAME_STATE_STORY_SETTLEMENT", .holds_lobby_back = true};

Verdict StoryVerdict(const ExitGameType& result) {
    return {.result = result, .hp = BaseGameDataInBattleManager::Of(GameMode::story)->BaseOf(true).left};
}

constexpr ModeRow story_rows[] = {
    {.mode = GameMode::story,
     .name = "story",
     .scene = GameScene::story_scene,
     .settlement = story_settlement,
     .tables = TablesOf<StoryBattleConfigManager>,
     .recorded = recorded_start<ReadyRoomBattle>,
     .hear_end = HearEnd<EVENT_DEFINE::STORY_BATTLE_RESULT, StoryVerdict>,
     .more_commands = MoreCommands::none,
     .battle = &story_battle},
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> story = story_rows;
}

}  // namespace game
