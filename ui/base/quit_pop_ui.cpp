#include "ui/base/quit_pop_ui.h"

#include "engine/core/log.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"
#include "ui/base/ui_utils.h"

namespace game {

FIELDS(QuitPopUI, tr_skeleton, quitBtn, stayBtn, closeBtn);

void QuitPopUI::OnShow() {
    constexpr int32_t sorry_skin = 600100;
    BasicUIScreen::OnShow();
    Listen(quitBtn, Bind<&QuitPopUI::Quit>(this));
    Listen(closeBtn, Bind<&QuitPopUI::Close>(this));
    Listen(stayBtn, Bind<&QuitPopUI::Close>(this));
    if (tr_skeleton) UIUtils::SetHeroSpine(sorry_skin, *tr_skeleton);
}

void QuitPopUI::OnHide() {
    BasicUIScreen::OnHide();
    if (tr_skeleton) UIUtils::ClearSpine(*tr_skeleton);
}

void QuitPopUI::Open() {
    Object().SetActive(true);
}

void QuitPopUI::Close() {
    engine::LogInfo("QuitPopUI --- Close");
    Object().SetActive(false);
}

void QuitPopUI::Quit() {
    engine::Runtime::Current().Quit();
}

}  // namespace game
