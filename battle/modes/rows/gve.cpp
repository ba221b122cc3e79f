#include "battle/loop/battle_game_event_manager.h"
#include "battle/modes/gve_data.h"
#include "battle/modes/rows/common_parts.h"
#include "battle/modes/rows/start_and_end.h"
#include "battle/modes/train_waves.h"
#include "battle/modes/wave_core.h"
#include "battle/players/gve_players.h"
#include "battle/robots/gve_robot_manager.h"
#include "battle/tutorials/tutorial_waves.h"

namespace game {

namespace {

template <class Waves, class... More>
inline constexpr const BattleManager* gve_managers[] = {
    &battle_manager<GVEGameDataInBattleManager>, &battle_manager<Waves>,
    &battle_manager<BattleGameEventManager>, &battle_manager<More>...};

template <class Waves, class... More>
void InitGve(const BattleStart& start) {
    InitWaves<GVEGameDataInBattleManager, Waves>(start);
    BattleGameEventManager::Instance().Init(start.game_mode);
    (More::Instance().Init(BattleUserDBManager::Instance().userDB.sites), ...);
}

template <class Waves, class... More>
constexpr BattleParts Parts() {
    BattleParts parts = CommonParts<GvePlayerInGameManager, GVEGameDataInBattleManager, Waves>(
        InitGve<Waves, More...>, TeamScorerDead);
    parts.managers = gve_managers<Waves, More...>;
    parts.has_robot_queue = true;
    return parts;
}
constexpr BattleParts gve_battle = Parts<GVEMakeEnemyManager, GveRobotManager>();
constexpr BattleParts gve_training = Parts<TrainMakeEnemyManager>();
constexpr BattleParts tutorial = Parts<TutorialMakeEnemyManager>();

constexpr Settlement gve_settlement{
    .state = "GAME_STATE_GVE_SETTLEMENT", .holds_lobby_back = true, .holds_captcha_back = true};

constexpr ModeRow Gve(GameMode mode, std::string_view name, const BattleParts* parts,
                      Modes more_commands = MoreCommands::none) {
    return {.mode = mode,
            .name = name,
            .scene = GameScene::gve_scene,
            .settlement = gve_settlement,
            .tables = TablesOf<GveBattleConfigManager>,
            .recorded = recorded_start<ReadyRoomBattle>,
            .hear_end = HearEnd<EVENT_DEFINE::GVE_BATTLE_RESULT, RoomVerdict<GVE_BATTLE_RESULTVO>>,
            .more_commands = more_commands,
            .battle = parts};
}
constexpr ModeRow gve_rows[] = {
    Gve(GameMode::gve, "gve", &gve_battle),
    Gve(GameMode::gve_replay, "gve_replay", &gve_battle),
    Gve(GameMode::tutorial, "tutorial", &tutorial, MoreCommands::gve_tutorial),
    Gve(GameMode::train, "train", &gve_training, MoreCommands::gve_train),
};

}  // namespace

namespace mode_rows {
extern const std::span<const ModeRow> gve = gve_rows;
}

}  // namespace game
