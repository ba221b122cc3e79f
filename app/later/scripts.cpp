#include "app/later/scripts.h"

#include "app/stores/user_db_manager.h"
#include "base/game_event_manager.h"

namespace game {

void YVKBridgeManager::OnChangeScene(const std::string& scene, const engine::Callback<void()>& done) {
    if (scene == "main") {
        UserDBManager::Instance().is_init_main_ui_control = true;
        tolvi::GameEventManager::Instance().DispatchEvent("ON_INIT_MAIN_UI_CONTROL");
    }
    if (done) done();
}

}  // namespace game

INSTANCE(game::YVKBridgeManager)
