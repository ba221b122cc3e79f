#include "battle/modes/pvp_data.h"
#include "battle/modes/pvp_random_events.h"
#include "battle/modes/pvp_waves.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/rows/start_and_end.h"
#include "battle/players/pvp_players.h"

namespace game {

namespace {

constexpr const BattleManager* pvp_managers[] = {&battle_manager<PvpRandomEventsManager>,
                                                 &battle_manager<PVPGameDataInBattleManager>,
                                                 &battle_manager<PVPMakeEnemyManager>};

// The waves follow the rules in each tick, but are planned first.
constexpr BattleParts pvp_battle{
    .frame = frame_of_two_sides,
    .players = []() -> PlayerInGameManager& { return engine::World::Own<PvpPlayerInGameManager>(); },
    .data = []() -> BaseGameDataInBattleManager& { return PVPGameDataInBattleManager::Instance(); },
    .waves = []() -> WaveMaker& { return PVPMakeEnemyManager::Instance(); },
    .init =
        [](const BattleStart& start) {
            PvpRandomEventsManager::Instance().Init(
                start.battle_level, PlayerInGameManager::Instance()->player_session_ids.GetReadOnlyArray(),
                GameRandomEventType{start.random_event});
            PVPMakeEnemyManager::Instance().Init(start);
            PVPGameDataInBattleManager::Instance().Init(start);
        },
    .managers = pvp_managers,
    .enemy_dead = nullptr,
    .has_robot_queue = true};

// Without an event, and with waves on demand.
constexpr BattleParts pvp_training{
    .frame = frame_of_two_sides,
    .players = pvp_battle.players,
    .data = pvp_battle.data,
    .waves = []() -> WaveMaker& { return PvpTrainMakeEnemyManager::Instance(); },
    .init = InitWaves<PVPGameDataInBattleManager, PvpTrainMakeEnemyManager>,
    .managers = rules_and_waves<PVPGameDataInBattleManager, PvpTrainMakeEnemyManager>,
    .enemy_dead = nullptr,
    .has_robot_queue = true};

constexpr Settlement pvp_settlement{
    .state = "GAME_STATE_PVP_SETTLEMENT", .holds_lobby_back = true, .holds_captcha_back = true};

constexpr Settlement world_settlement{.state = "GAME_STATE_WPVP_SETTLEMENT", .holds_captcha_back = true};

constexpr ModeRow Pvp(GameMode mode, std::string_view name, GameScene scene,
                      const Settlement& end = pvp_settlement, Modes more_commands = MoreCommands::none,
                      const BattleParts* parts = &pvp_battle) {
    return {.mode = mode,
            .name = name,
            .scene = scene,
            .settlement = end,
            .tables = TablesOf<PvpBattleConfigManager>,
            .recorded = recorded_start<ReadyRoomBattle>,
            .hear_end = HearEnd<EVENT_DEFINE::PVP_BATTLE_RESULT, DuelVerdict>,
            .more_commands = more_commands,
            .battle = parts};
}
constexpr ModeRow pvp_rows[] = {
    Pvp(GameMode::pvp_1v1, "pvp_1v1", GameScene::pvp_scene),
    Pvp(GameMode::pvp_1v1_rank, "pvp_1v1_rank", GameScene::pvp_scene),
    Pvp(GameMode::pvp_1v1_friend, "pvp_1v1_friend", GameScene::pvp_scene),
    Pvp(GameMode::pvp_nvn, "pvp_nvn", GameScene::pvp_fair_scene),
    Pvp(GameMode::wpvp, "wpvp", GameScene::pvp_scene, world_settlement),
    Pvp(GameMode::pvp_fair, "pvp_fair", GameScene::pvp_fair_scene),
    Pvp(GameMode::pvp_train, "pvp_train", GameScene::pvp_scene, pvp_settlement, MoreCommands::pvp_train,
        &pvp_training),
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> pvp = pvp_rows;
}

}  // namespace game
