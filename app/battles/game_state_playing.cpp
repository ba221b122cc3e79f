#include "app/battles/game_state_playing.h"

#include "app/battles/game_state_render_instance.h"
#include "app/chat/chat_data_manager.h"
#include "app/game.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/store.h"
#include "battle/game_state_logic_instance.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "battle/loop/battle_user_db_manager.h"
#include "config/managers/battles/map_data_config_manager.h"
#include "engine/core/error.h"
#include "net/udp_net_manager.h"

namespace game {

GameStatePlaying::GameStatePlaying(std::string name, tolvi::StateMachine& machine)
    : BaseGameState(std::move(name), machine) {}
GameStatePlaying::~GameStatePlaying() = default;

void GameStatePlaying::InitWith(const tolvi::StateData& data) {
    start_ = data.Get<BattleStart>(0);
}

void GameStatePlaying::Enter() {
    BaseGameState::Enter();
    const auto map = MapDataConfigManager::Instance().GetMap(BattleUserDBManager::Instance().GetMapKey());
    if (!map) engine::Throw(engine::ErrorKind::InvalidOperation, "a battle without a map");
    start_.map = std::make_shared<const BattleMap>(map->map);
    logic_ = GameStateLogicInstance::Make(start_.game_mode);
    if (!logic_) engine::Throw(engine::ErrorKind::InvalidOperation, "a battle of an unknown mode");
    logic_->Enter();
    view_ = std::make_unique<GameStateRenderInstance>(start_, map->camera);
    // Without a server of its own, its frames are made here.
    const bool is_local = game.battle_server_ip_address.empty();
    INetManager& server =
        is_local ? static_cast<INetManager&>(LocalServerManager::Instance()) : UDPNetManager::Instance();
    BattleSyncFrameManager::Instance().InitData(is_local, server, Store<UserCurrentDBVO>().session_id,
                                                logic_->Calls(start_));
    ChatDataManager::Instance().JoinBattleChannel(0);
    is_fought_ = true;
}

void GameStatePlaying::Update() {
    if (view_) view_->Update();
    BattleSyncFrameManager::Instance().MainThreadSync();
}

void GameStatePlaying::Exit() {
    BaseGameState::Exit();
    is_fought_ = false;
    ChatDataManager::Instance().QuitBattleChannel();
    if (view_) logic_->Exit();
    view_.reset();
}

}  // namespace game
