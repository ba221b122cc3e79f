/*
 * Unpacks a battle report, fills BattleReadyManager from it and has the local server play it.
 */
#include "app/battles/watch_level.h"

#include "app/battles/local_battles.h"
#include "app/stores/progress/battle_ready_manager.h"
#include "battle/local_server/local_server_manager.h"
#include "config/constants/define.h"
#include "config/managers/battles/plain_player.h"
#include "net/messages/battle.h"
#include "net/messages/gve_records.h"
#include "net/messages/rooms_records.h"
#include "net/socket_utils.h"

namespace game {

void WatchLevel(int32_t level, const S2C_GVEBattleReport& report) {
    constexpr int32_t shop_places = 3;
    const auto replay = SocketUtils::ReadClassDataByGzip<S2C_ReplayData>(report.replay_data);
    // Comes before the writes below, as in the other preparations of a battle.
    NextBattle();
    BattleReadyManager& ready = BattleReadyManager::Instance();
    // The seed and the level go both here and into gve_replay_data, and both places get the same
    // values.
    ready.SetStoryBossData(level, replay.reandom_seed);
    ready.gve_replay_data = {.reandom_seed = replay.reandom_seed,
                             .battle_level = level,
                             .battle_spped = 1,
                             .players = replay.players,
                             .gacha_num = shop_places,
                             .sites = report.players,
                             .season_heroes = SeasonHeroesOf(replay.players),
                             .select_speed_up_arr = {0, 0}};
    // The order matters: the server is initialised, then given the recording, and only then told
    // to start, so that the start finds what it has to play.
    LocalServerManager& server = LocalServerManager::Instance();
    server.Init();
    server.InitReplayData(replay);
    server.SendById(C2S_MESSAGE_TYPE::REPLAY_START_BATTLE, C2S_StartBattle{.room_id = DEFINE::TRAIN_ROOM_ID});
}

}  // namespace game
