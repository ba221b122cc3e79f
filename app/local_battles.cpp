#include "app/local_battles.h"

#include "app/stores/battle_ready_manager.h"
#include "app/stores/user_db_manager.h"
#include "battle/local_server/local_server_manager.h"
#include "net/udp_net_manager.h"

namespace game {

void ConnectLocalServer() {
    LocalServerManager::Instance().prepared_battle = [] {
        const UserCurrentDBVO& user = UserDBManager::Instance().current_user_vo;
        const BattleReady& ready = BattleReadyManager::Instance();
        return PreparedBattle{.session_id = user.session_id,
                              .name = user.name,
                              .image = user.image,
                              .level = user.level,
                              .battle_level = ready.battle_level,
                              .jskp_battle_level = ready.jskp_battle_info.battle_level,
                              .random_seed = ready.random_seed,
                              .season_heroes = ready.season_heroes,
                              .tower = ready.tower_battle_info};
    };
}

void DeliverLocalMessages() {
    LocalServerManager::Instance().MainThreadUpdate([](const S2C_MessageVO& message) {
        UDPNetManager::Instance().LocalServerMessageInvoke(message);
    });
}

}  // namespace game
