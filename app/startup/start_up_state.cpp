#include "app/startup/start_up_state.h"

#include "base/game_event_manager.h"
#include "config/constants/event_define.h"
#include "ui/canvases/logo_scene_canvas_ui.h"

namespace game {

using tolvi::GameEventManager;

void StartUpState::Enter() {
    BaseGameState::Enter();
    GameEventManager::Instance().RegisterEvent(EVENT_DEFINE::CHECK_ERROR_TIP_RETRY,
                                               engine::Bind<&StartUpState::Retry>(this));
    Begin();
}

void StartUpState::Exit() {
    GameEventManager::Instance().UnRegisterEvent(EVENT_DEFINE::CHECK_ERROR_TIP_RETRY,
                                                 engine::Bind<&StartUpState::Retry>(this));
    BaseGameState::Exit();
}

void StartUpState::ShowStep(std::string_view text) {
    if (auto* canvas = LogoSceneCanvasUI::Instance()) canvas->logoProgressUI->SetStateDesc(std::string(text));
}

void StartUpState::ShowProgress(float progress, std::string_view extra) {
    if (auto* canvas = LogoSceneCanvasUI::Instance()) {
        canvas->logoProgressUI->SetProgress(progress, std::string(extra));
    }
}

void StartUpState::Fail(std::string_view title, std::string_view text) {
    GameEventManager::Instance().DispatchEvent(EVENT_DEFINE::DOWNLOAD_ERROR_TIP, title, text);
}

}  // namespace game
