#include "app/later/scripts.h"

#include "app/stores/user_db_manager.h"
#include "ui/main/hall_events.h"

namespace game {

void YVKBridgeManager::OnChangeScene(const std::string& scene, const engine::Callback<void()>& done) {
    if (scene == "main") {
        UserDBManager::Instance().is_init_main_ui_control = true;
        EVENT_DEFINE::ON_INIT_MAIN_UI_CONTROL.Raise();
    }
    if (done) done();
}

}  // namespace game

INSTANCE(game::YVKBridgeManager)
