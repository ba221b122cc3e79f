#include "ui/downloads/download_center_ui.h"

#include <algorithm>
#include <cmath>

#include "app/accounts/login_events.h"
#include "app/assets/download_events.h"
#include "app/stores/player/held_records.h"
#include "app/stores/store.h"
#include "app/text/game_utils.h"
#include "app/text/text_of.h"
#include "config/managers/lobby/resource_config_managers.h"
#include "engine/core/text.h"
#include "engine/io/device.h"
#include "engine/scene/runtime.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

FIELDS(DownloadItem, name_text, state_text, progress_text, progress_bar, top_button);
FIELDS(DownloadCenterUI, close_button, start_button, pause_button, download_item_list);
FIELDS(DownloadMainButton, progress_text, progress_bar, click_button);
FIELDS(DownloadLabelUI, progress_text, check_button);
FIELDS(DownloadExpandAllUI, btn_close, tips_text, size_text, progress_bar, help_button, download_button,
       start_button);
FIELDS(DownloadButton, name_text, size_text, progress_bar, download_button, pause_button, continue_button);
FIELDS(DownloadNetWorkTipsUI, tips_text, not_again_toggle, btn_cancel, btn_confirm);

namespace {

using engine::Concat;

AssetBundleDownloadDataManager& Downloads() {
    return AssetBundleDownloadDataManager::Instance();
}

std::string NameOf(const std::string& label) {
    return TextOf(label == AssetBundleDownloadDataManager::IMAGE_URL
                      ? std::string("SYSTEM_TIPS_974")
                      : std::string(LoadingConfigManager::Instance().GetDownloadName(label)));
}

float ShareOf(int64_t done, int64_t all) {
    return all > 0 ? std::min(static_cast<float>(done) / static_cast<float>(all), 1.0f) : 1;
}

std::string PercentOf(float share) {
    return GameUtils::GetPercentStr(std::min(share, 1.0f), 1);
}

bool IsFree() {
    return engine::NetworkReachability() != engine::Network::MobileData;
}

}  // namespace

// ---- a pack in the centre

void DownloadItem::OnShow() {
    BasicUIScreen::OnShow();
    Listen(top_button, [this] { Downloads().DownloadTop(label_); });
}

void DownloadItem::SetData(const std::string& label, DownloadState state) {
    label_ = label;
    state_ = state;
    speed_ = 0;
    next_sample_ = 0;
    name_text->SetValue(NameOf(label));
    const bool is_first = state == DownloadState::download;
    state_text->SetValue(TextOf(!is_first                         ? "DOWNLOAD_WAITS"
                                : Downloads().GetIsDownloadStop() ? "DOWNLOAD_PAUSED"
                                                                  : "DOWNLOAD_RUNS"));
    top_button.SetActive(state == DownloadState::top);
    ShowProgress();
}

void DownloadItem::ShowProgress() {
    const DownloadVO* entry = Downloads().TryGetDownloadVO(label_);
    if (!entry) return;
    std::string text =
        Concat(GameUtils::GetSizeStr(entry->Done()), "/", GameUtils::GetSizeStr(entry->need_size));
    if (speed_ >= 1) {
        const int64_t left = (entry->need_size - entry->Done() + speed_ - 1) / speed_;
        text += Concat("  ", GameUtils::GetSizeStr(speed_), "/s  ", GameUtils::GetTimeDownSec(left));
    } else if (state_ == DownloadState::download && !Downloads().GetIsDownloadStop()) {
        text += Concat("  ", TextOf("SYSTEM_TIPS_865"));
    }
    progress_text->SetValue(text);
    progress_bar->SetValue(ShareOf(entry->Done(), entry->need_size));
}

void DownloadItem::OnStep() {
    const DownloadVO* entry = Downloads().TryGetDownloadVO(label_);
    if (state_ != DownloadState::download || Downloads().GetIsDownloadStop() || !entry) return;
    const double now = engine::Runtime::Current().Clock().real_total;
    if (now >= next_sample_) {
        if (next_sample_ != 0) speed_ = std::max<int64_t>(entry->Done() - sample_, 0);
        sample_ = entry->Done();
        next_sample_ = now + 1;
    }
    ShowProgress();
}

// ---- the centre

void DownloadCenterUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(close_button, Bind<&DownloadCenterUI::Close>(this));
    Listen(start_button, Bind<&DownloadCenterUI::Start>(this));
    Listen(pause_button, [] { Downloads().SetPauseDownload(true); });
    Listen(EVENT_DEFINE::DOWNLOAD_CENTER_UPDATE, Bind<&DownloadCenterUI::UpdateDownloadList>(this));
    Listen(EVENT_DEFINE::DOWNLOAD_FILE_ALL_FINISH, Bind<&DownloadCenterUI::Close>(this));
}

void DownloadCenterUI::Open() {
    Object().SetActive(true);
    ShowDownloads(Then::ToStart);
}

void DownloadCenterUI::UpdateDownloadList() {
    ShowDownloads(Then::Stay);
}

void DownloadCenterUI::ShowDownloads(Then then) {
    const bool is_stopped = Downloads().GetIsDownloadStop();
    start_button.SetActive(is_stopped);
    pause_button.SetActive(!is_stopped);
    std::vector<ListedDownload> listed;
    for (const std::string& label : Downloads().GetDownloadList())
        listed.push_back({label, static_cast<DownloadState>(std::min<size_t>(listed.size(), 2))});
    FillLater(
        download_item_list, [this, listed] { download_item_list->SetData(listed); }, then);
}

void DownloadCenterUI::Start() {
    const auto resume = [] { Downloads().SetPauseDownload(false); };
    const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance();
    if (IsFree() || !hall || std::exchange(Downloads().is_download_center_network_tip, true)) return resume();
    hall->confirmUI->ShowConfirm(TextOf("SYSTEM_TIPS_906"), Callback<void()>(resume),
                                 TextOf("SYSTEM_TIPS_1"));
}

// ---- in the hall

void DownloadMainButton::OnShow() {
    BasicUIScreen::OnShow();
    Listen(click_button,
           [] { HallScreens::Open<DownloadCenterUI>([](DownloadCenterUI& screen) { screen.Open(); }); });
}

void DownloadMainButton::OnStep() {
    progress_text->SetValue(Downloads().GetIsDownloadStop() ? TextOf("DOWNLOAD_PAUSED")
                                                            : PercentOf(Downloads().DownloadProgress()));
    progress_bar->SetValue(std::min(Downloads().DownloadProgress(), 1.0f));
}

// ---- before the game

void DownloadLabelUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(check_button, [] {
        HallScreens::OpenAnywhere<DownloadExpandAllUI>([](DownloadExpandAllUI& screen) { screen.Open(); });
    });
}

void DownloadLabelUI::OnStep() {
    const bool is_resting = Downloads().GetIsDownloadStop();
    progress_text->SetValue(TextOf(is_resting ? "DOWNLOAD_LABEL_RESTS" : "DOWNLOAD_LABEL_RUNS",
                                   {PercentOf(Downloads().DownloadProgress())}));
}

void DownloadExpandAllUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&DownloadExpandAllUI::Close>(this));
    Listen(help_button, [] { HelpTipUI::ShowHelpTip("SYSTEM_TIPS_864"); });
    Listen(download_button, [] { Downloads().SetPauseDownload(false); });
    Listen(start_button, [this] {
        Close();
        EVENT_DEFINE::GOTO_START_GAME.Raise();
    });
    Listen(EVENT_DEFINE::DOWNLOAD_FILE_ALL_FINISH, Bind<&DownloadExpandAllUI::Close>(this));
}

void DownloadExpandAllUI::OnStep() {
    const int64_t total = Downloads().TotalDownloadSize();
    const int64_t received = Downloads().GetCurrentDownloadSize();
    const bool is_done = !Downloads().IsNeedDownloadFiles();
    const bool is_resting = !is_done && Downloads().GetIsDownloadStop();
    tips_text->SetValue(is_done      ? TextOf("MESSAGE_TITLE_16")
                        : is_resting ? TextOf("SYSTEM_TIPS_863", {GameUtils::GetSizeStr(total - received)})
                                     : TextOf("DOWNLOAD_GOES_ON"));
    size_text.SetActive(!is_done);
    size_text->SetValue(Concat(GameUtils::GetSizeStr(received), " / ", GameUtils::GetSizeStr(total)));
    progress_bar->SetValue(is_done ? 1 : std::min(Downloads().DownloadProgress(), 1.0f));
    download_button.SetActive(is_resting);
    start_button.SetActive(Store<HeldRecords>().curServer.server_id != 0);  // who plays, and where, is known
}

// ---- on the entry of a mode

void DownloadButton::OnShow() {
    BasicUIScreen::OnShow();
    Listen(download_button, Bind<&DownloadButton::Ask>(this));
    Listen(pause_button, Bind<&DownloadButton::Pause>(this));
    Listen(continue_button, [this] {
        Downloads().SetPauseDownload(false);
        Begin();
    });
    Listen(EVENT_DEFINE::DOWNLOAD_BUNDLE_FINISH, Bind<&DownloadButton::OnFinish>(this));
}

void DownloadButton::SetData(const std::string& label_name, const std::string& download_path,
                             int64_t download_size, const Finished& finished) {
    download_label_ = label_name;
    download_path_ = download_path;
    need_download_size_ = download_size;
    download_callback_ = finished;
    is_paused_ = false;
    name_text->SetValue(TextOf("SYSTEM_TIPS_889", {NameOf(label_name)}));
    size_text->SetValue(GameUtils::GetSizeStr(download_size));
    OnStep();
}

void DownloadButton::OnStep() {
    const bool is_ours = Downloads().GetIsDownloading(download_path_);
    const DownloadVO* entry = Downloads().TryGetDownloadVO(download_label_);
    const bool goes_on = is_paused_ && Downloads().GetPauseDownload();
    if (is_ours && entry) {
        progress_bar->SetValue(ShareOf(entry->current_download_size, need_download_size_));
    } else if (!goes_on) {
        progress_bar->SetValue(0);
    }
    download_button.SetActive(!is_ours && !goes_on);
    pause_button.SetActive(is_ours);
    continue_button.SetActive(!is_ours && goes_on);
}

void DownloadButton::Ask() {
    if (IsFree() || Downloads().is_download_network_tip) return Begin();
    HallScreens::Open<DownloadNetWorkTipsUI>([this, size = need_download_size_](DownloadNetWorkTipsUI& tips) {
        tips.Open(size, Bind<&DownloadButton::Begin>(this));
    });
}

void DownloadButton::Begin() {
    if (!Downloads().GetIsDownloading(download_path_))
        Downloads().DownloadBundle(download_path_, download_label_);
}

void DownloadButton::Pause() {
    is_paused_ = true;
    Downloads().SetPauseDownload(true);
}

void DownloadButton::OnFinish(const std::string& path, bool has_come) {
    if (path == download_path_ && has_come && download_callback_) download_callback_(path);
}

// ---- questions

void DownloadNetWorkTipsUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(not_again_toggle,
           Callback<void(bool)>([](bool is_on) { Downloads().is_download_network_tip = is_on; }));
    Listen(btn_cancel, [this] { Object().SetActive(false); });
    Listen(btn_confirm, [this] {
        Object().SetActive(false);
        if (const Callback<void()> then = callback_) then();
    });
}

void DownloadNetWorkTipsUI::Open(int64_t need_download_size, const Callback<void()>& callback) {
    callback_ = callback;
    Object().SetActive(true);
    not_again_toggle->SetOn(false);
    tips_text->SetValue(TextOf("SYSTEM_TIPS_904", {GameUtils::GetSizeStr(need_download_size)}));
}

void DownloadPopUI::Open(std::string_view tips, int64_t need_download_size,
                         const Callback<void()>& callback) {
    if (const MainSceneCanvasUI* hall = MainSceneCanvasUI::Instance()) {
        hall->confirmUI->ShowConfirm(Concat(TextOf(tips), "\n", GameUtils::GetSizeStr(need_download_size)),
                                     callback, TextOf("SYSTEM_TIPS_1"));
    }
}

}  // namespace game
