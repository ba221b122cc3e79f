#include "app/battles/lobby_start.h"

#include "app/stores/progress/battle_ready_manager.h"
#include "battle/local_server/local_server_manager.h"
#include "net/messages/shared_records.h"

namespace game {

std::vector<D2D_SyncFrameAction> LobbyStart::Commands() {
    return LocalServerManager::Instance().GetAction();
}

const std::string& LobbyStart::BattleId() {
    return BattleReadyManager::Instance().battle_uid;
}

const std::string& LobbyStart::TextOf(const S2C_MessageVO& answer) {
    return answer.GetData<S2C_StrHolder>().value;
}

}  // namespace game
