#include "ui/downloads/clean_up_ui.h"

#include "app/assets/asset_bundle_download_data_manager.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "engine/templates/fields.h"

namespace game {

FIELDS(CleanUpUI, close_button, tip_text, progress_bar, cancel_button, check_button, clean_button,
       finish_button, repair_button, autoCheckUI);

void CleanUpUI::OnShow() {
    BasicUIScreen::OnShow();
    for (const Widget<Button>& button : {close_button, cancel_button, finish_button})
        Listen(button, Bind<&CleanUpUI::Close>(this));
    Listen(check_button, Bind<&CleanUpUI::Check>(this));
    Listen(clean_button, Bind<&CleanUpUI::Clean>(this));
    Listen(repair_button, [this] { autoCheckUI->Open(); });
    AssetBundleDownloadDataManager& downloads = AssetBundleDownloadDataManager::Instance();
    was_paused_ = downloads.GetPauseDownload();
    if (!was_paused_) downloads.SetPauseDownload(true);
}

void CleanUpUI::OnHide() {
    BasicUIScreen::OnHide();
    state_ = CleanUpState::INIT;
    duty_files_ = {};
    current_clean_count_ = nullptr;  // goes on without being watched
    if (!was_paused_) AssetBundleDownloadDataManager::Instance().SetPauseDownload(false);
}

void CleanUpUI::Open() {
    Object().SetActive(true);
    SwitchState(CleanUpState::INIT);
}

void CleanUpUI::SwitchState(CleanUpState state) {
    state_ = state;
    const bool has_files = !duty_files_.files.empty();
    const char* const tip = state == CleanUpState::INIT           ? "CLEAN_QUESTION"
                            : state == CleanUpState::CHECK_FILES  ? "CLEAN_CHECKS"
                            : state == CleanUpState::CLEAN_FILES  ? "CLEAN_RUNS"
                            : !has_files                          ? "CLEAN_NOTHING"
                            : state == CleanUpState::CHECK_FINISH ? "SYSTEM_TIPS_712"
                                                                  : "SYSTEM_TIPS_713";
    tip_text->SetValue(TextOf(tip, {GameUtils::GetSizeStr(duty_files_.size)}));
    const bool is_working = state == CleanUpState::CHECK_FILES || state == CleanUpState::CLEAN_FILES;
    const bool can_clean = state == CleanUpState::CHECK_FINISH && has_files;
    check_button.SetActive(state == CleanUpState::INIT);
    clean_button.SetActive(can_clean);
    cancel_button.SetActive(state == CleanUpState::INIT || can_clean);
    finish_button.SetActive(state != CleanUpState::INIT && !can_clean && !is_working);
    progress_bar.SetActive(state == CleanUpState::CLEAN_FILES);
    repair_button.SetActive(!is_working);
    progress_bar->SetValue(0);
}

void CleanUpUI::Check() {
    SwitchState(CleanUpState::CHECK_FILES);
    FindDutyFiles(Bind<&CleanUpUI::OnFound>(this));
}

void CleanUpUI::OnFound(const DutyFiles& found) {
    if (state_ != CleanUpState::CHECK_FILES) return;  // closed meanwhile
    duty_files_ = found;
    SwitchState(CleanUpState::CHECK_FINISH);
}

void CleanUpUI::Clean() {
    SwitchState(CleanUpState::CLEAN_FILES);
    current_clean_count_ = DeleteDutyFiles(duty_files_);
}

void CleanUpUI::OnStep() {
    if (state_ != CleanUpState::CLEAN_FILES || !current_clean_count_) return;
    const size_t total = duty_files_.files.size();
    const size_t deleted = *current_clean_count_;
    const float share = static_cast<float>(deleted) / static_cast<float>(total);
    progress_bar->SetValue(share);
    tip_text->SetValue(TextOf("CLEAN_RUNS") + GameUtils::GetPercentStr(share, 0));
    if (deleted >= total) SwitchState(CleanUpState::CLEAN_FINISH);
}

}  // namespace game
