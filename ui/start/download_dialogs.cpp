#include "ui/start/download_dialogs.h"

#include "app/startup/startup_events.h"
#include "base/string_data.h"
#include "engine/scene/runtime.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(DownloadPromptUI, txt_content, btn_cancel, btn_ok);
FIELDS(DownloadErrorUI, In(error_gob, title_text, content_text, btn_confirm));

void DownloadPromptUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_ok, Bind<&DownloadPromptUI::OnOk>(this));
    Listen(btn_cancel, Bind<&DownloadPromptUI::OnCancel>(this));
}

void DownloadPromptUI::Open(const std::string& size, const Callback<void()>& ok) {
    ok_callback_ = ok;
    Object().SetActive(true);
    txt_content->SetValue(
        tolvi::StringData::ReplaceString("需要更新{0}资源，是否更新？（点击取消将退出游戏)", {size}));
}

void DownloadPromptUI::OnOk() {
    Object().SetActive(false);
    if (const Callback<void()> ok = ok_callback_) ok();
}

void DownloadPromptUI::OnCancel() {
    engine::Runtime::Current().Quit();
}

void DownloadErrorUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_confirm, Bind<&DownloadErrorUI::ConfirmBtnClick>(this));
    Listen(EVENT_DEFINE::DOWNLOAD_ERROR_TIP, Bind<&DownloadErrorUI::OpenErrorUI>(this));
}

void DownloadErrorUI::OpenErrorUI(const std::string& title, const std::string& content) {
    title_text->SetValue(title);
    content_text->SetValue(content);
    error_gob.SetActive(true);
}

void DownloadErrorUI::ConfirmBtnClick() {
    error_gob.SetActive(false);
    EVENT_DEFINE::CHECK_ERROR_TIP_RETRY.Raise();
}

}  // namespace game
