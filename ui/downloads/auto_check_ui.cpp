#include "ui/downloads/auto_check_ui.h"

#include <utility>

#include "app/assets/asset_bundle_download_data_manager.h"
#include "app/assets/download_events.h"
#include "app/assets/self_check.h"
#include "app/text/text_of.h"
#include "engine/core/text.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(AutoCheckUI, count_text, percent, percent_text, quit, start_check);

void AutoCheckUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(quit, Bind<&AutoCheckUI::Close>(this));
    Listen(start_check, Bind<&AutoCheckUI::StartCheck>(this));
    Listen(EVENT_DEFINE::AUTO_CHECK_PERCENT, Bind<&AutoCheckUI::ShowPercent>(this));
    Listen(EVENT_DEFINE::AUTO_CHECK_ERROR, Callback<void()>([this] {
               AssetBundleDownloadDataManager::Instance().FindMissing();
               End("AUTO_CHECK_ERROR");
           }));
    Listen(EVENT_DEFINE::AUTO_CHECK_FINISH, Callback<void()>([this] { End("AUTO_CHECK_FINISH"); }));
    End("AUTO_CHECK_QUESTION");
    percent->SetValue(0);
    percent_text->SetValue("");
}

void AutoCheckUI::OnHide() {
    BasicUIScreen::OnHide();
    LetDownloadsGoOn();
}

void AutoCheckUI::LetDownloadsGoOn() {
    if (std::exchange(has_paused_, false)) AssetBundleDownloadDataManager::Instance().SetPauseDownload(false);
}

// Pauses the downloads, as a file that is still incomplete would count as damaged.
void AutoCheckUI::StartCheck() {
    AssetBundleDownloadDataManager& downloads = AssetBundleDownloadDataManager::Instance();
    has_paused_ = !downloads.GetPauseDownload();
    if (has_paused_) downloads.SetPauseDownload(true);
    count_text.SetActive(false);
    for (const Widget<Button>& button : {start_check, quit}) button->SetInteractable(false);
    StartSelfCheck();
}

void AutoCheckUI::ShowPercent(float share) {
    percent->SetValue(share);
    percent_text->SetValue(engine::Concat(static_cast<int32_t>(share * 100), '%'));
}

void AutoCheckUI::End(std::string_view text) {
    LetDownloadsGoOn();
    count_text.SetActive(true);
    count_text->SetValue(TextOf(text));
    for (const Widget<Button>& button : {start_check, quit}) button->SetInteractable(true);
}

}  // namespace game
