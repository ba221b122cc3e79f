#include "app/startup/start_up_state.h"

#include <utility>

#include "app/game.h"
#include "app/services/disk_space.h"
#include "app/startup/startup_events.h"
#include "ui/canvases/logo_scene_canvas_ui.h"

namespace game {

void StartUpState::Enter() {
    BaseGameState::Enter();
    Listen(EVENT_DEFINE::CHECK_ERROR_TIP_RETRY, engine::Bind<&StartUpState::Retry>(this));
    Begin();
}

void StartUpState::Retry() {
    if (std::exchange(has_failed_, false)) BeginAgain();
}

void StartUpState::AskHostAgain() {
    game.documents.DownloadServerConfig();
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
    has_failed_ = true;
    std::string content(text);
    if (!HasRoomFor(0)) content += "\n设备的存储空间不足，请先清理一些空间。";  // else it would fail again
    EVENT_DEFINE::DOWNLOAD_ERROR_TIP.Raise(title, content);
}

}  // namespace game
