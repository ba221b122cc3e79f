#include "app/startup/start_up_state.h"

#include <utility>

#include "app/startup/startup_events.h"
#include "engine/io/files.h"
#include "ui/canvases/logo_scene_canvas_ui.h"

namespace game {

void StartUpState::Enter() {
    BaseGameState::Enter();
    EVENT_DEFINE::CHECK_ERROR_TIP_RETRY.Listen(engine::Bind<&StartUpState::Retry>(this));
    Begin();
}

void StartUpState::Exit() {
    EVENT_DEFINE::CHECK_ERROR_TIP_RETRY.Ignore(engine::Bind<&StartUpState::Retry>(this));
    BaseGameState::Exit();
}

void StartUpState::Retry() {
    if (std::exchange(has_failed_, false)) Begin();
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
    constexpr int64_t little = 8 << 20;  // bytes: another try would end in the same way
    if (engine::FreeSpace(engine::PersistentFolder()).value_or(little) < little)
        content += "\n设备的存储空间不足，请先清理一些空间。";
    EVENT_DEFINE::DOWNLOAD_ERROR_TIP.Raise(title, content);
}

}  // namespace game
