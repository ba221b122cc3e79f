#include "battle/modes/angels/angels_data.h"
#include "battle/modes/angels/angels_waves.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/rows/start_and_end.h"
#include "battle/players/pvp_players.h"

namespace game {

namespace {

// The rules plan the waves of each round.
constexpr BattleParts angels_battle{
    .frame = frame_of_two_sides,
    .players = []() -> PlayerInGameManager& { return engine::World::Own<PvpPlayerInGameManager>(); },
    .data = []() -> BaseGameDataInBattleManager& { return AngleAndDemonGameDataInBattleManager::Instance(); },
    .waves = []() -> WaveMaker& { return AngleAndDemonMakeEnemyManager::Instance(); },
    .init =
        [](const BattleStart& start) {
            AngleAndDemonMakeEnemyManager::Instance().Init(start);
            AngleAndDemonGameDataInBattleManager::Instance().Init(start);
        },
    .managers = rules_and_waves<AngleAndDemonMakeEnemyManager, AngleAndDemonGameDataInBattleManager>,
    .enemy_dead = nullptr,
    .has_robot_queue = true};

constexpr Settlement angels_settlement{
    .state = "GAME_STATE_ANGLE_AND_DEMON_SETTLEMENT", .holds_lobby_back = true, .holds_captcha_back = true};

constexpr ModeRow angels_rows[] = {
    {.mode = GameMode::angle_and_demon,
     .name = "angle_and_demon",
     .scene = GameScene::angle_and_demon_scene,
     .settlement = angels_settlement,
     .tables = TablesOf<PvpBattleConfigManager>,
     .recorded = recorded_start<ReadyRoomBattle>,
     .hear_end = HearEnd<EVENT_DEFINE::PVP_BATTLE_RESULT, DuelVerdict>,
     .more_commands = MoreCommands::none,
     .battle = &angels_battle},
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> angels = angels_rows;
}

}  // namespace game
