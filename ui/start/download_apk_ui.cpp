#include "ui/start/download_apk_ui.h"

#include <algorithm>
#include <cstdio>

#include "app/stores/player/game_notice_manager.h"
#include "app/stores/player/notice_events.h"
#include "app/text/game_utils.h"
#include "config/constants/define.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/scene/runtime.h"

namespace game {

FIELDS(DownloadApkUI, txt_download, txt_bar, download_bar, btn_close, btn_download, noticeInfo);

using engine::HttpRequest;

void DownloadApkUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(btn_close, Bind<&DownloadApkUI::OnClose>(this));
    Listen(btn_download, Bind<&DownloadApkUI::OnDownLoad>(this));
    Listen(EVENT_DEFINE::GAMENOTICE_DOWNLOAD_MENU_FINISH, Bind<&DownloadApkUI::SetNoteInfo>(this));
}

void DownloadApkUI::OnHide() {
    BasicUIScreen::OnHide();
    ++visit_;
    request_.Abort();
}

void DownloadApkUI::Open(const std::string& url, const Install& install_action,
                         const Callback<void()>& close_action) {
    apk_url_ = url;
    install_action_ = install_action;
    close_action_ = close_action;
    Object().SetActive(true);
    SetNoteInfo();
    GameNoticeManager::Instance().LoadDownloadMenu();
    OnDownLoad();
}

void DownloadApkUI::SetNoteInfo() {
    const auto notes = GameNoticeManager::Instance().GetResourceLoadDisplay();
    noticeInfo.SetActive(!notes.empty());
    if (!notes.empty()) noticeInfo->SetData(notes.front());
}

void DownloadApkUI::SetState(State state, const std::string& text) {
    state_ = state;
    txt_download->SetValue(text);
    btn_download.SetActive(state == State::Failed);
}

void DownloadApkUI::OnDownLoad() {
    const std::string name = apk_url_.substr(apk_url_.rfind('/') + 1);
    if (!engine::IsPlainFileName(name)) return SetState(State::Failed, "更新包的地址不对。");
    path_ = DEFINE::DOWNLOAD_APK_PATH() + name;
    engine::DeleteFile(path_);  // it may be damaged
    apk_size_ = downloaded_ = pre_size_ = apk_speed_ = 0;
    sampled_for_ = 0;
    SetState(State::CheckSize, "正在检查更新包…");
    request_ = engine::HttpClient::Shared().Send(
        {.method = HttpRequest::Method::Head,
         .url = apk_url_,
         .done = [self = engine::Ref(this), visit = ++visit_](const engine::HttpReply& reply) {
             if (self && visit == self->visit_) self->OnDownLoadSizeFinish(reply);
         }});
}

void DownloadApkUI::OnDownLoadSizeFinish(const engine::HttpReply& reply) {
    const auto length = reply.headers.find("content-length");
    if (!reply.Ok() || length == reply.headers.end() || !engine::ParseNumber(length->second, apk_size_) ||
        apk_size_ <= 0)
        return SetState(State::Failed, "更新包暂时无法下载，请稍后再试。");
    const std::string folder = DEFINE::DOWNLOAD_APK_PATH();
    if (!engine::MakeFolder(folder) || engine::FreeSpace(folder).value_or(0) < apk_size_) {
        return SetState(State::Failed,
                        engine::Concat("设备的存储空间不足，需要 ", GameUtils::GetSizeStr(apk_size_), "。"));
    }
    SetState(State::Downloading, "");
    request_ = engine::HttpClient::Shared().Send(
        {.url = apk_url_,
         .save_as = path_,
         .timeout = 24 * 3600,
         .stall_timeout = 60,
         .most_bytes = apk_size_,
         .progress =
             [self = engine::Ref(this), visit = visit_](int64_t received, int64_t) {
                 if (self && visit == self->visit_) self->downloaded_ = received;
             },
         .done =
             [self = engine::Ref(this), visit = visit_](const engine::HttpReply& reply) {
                 if (self && visit == self->visit_) self->DownLoadFinish(reply);
             }});
}

void DownloadApkUI::OnStep() {
    if (state_ != State::Downloading) return;
    sampled_for_ += engine::Runtime::Current().Clock().real_delta;
    if (sampled_for_ >= 1) {
        const auto received = static_cast<double>(downloaded_ - std::exchange(pre_size_, downloaded_));
        apk_speed_ = static_cast<int64_t>(received / std::exchange(sampled_for_, 0));
    }
    txt_download->SetValue(engine::Concat("正在为你下载更新包，本次下载", GameUtils::GetSizeStr(apk_size_),
                                          ",速度 ", GameUtils::GetSizeStr(apk_speed_), "/s"));
    const float share =
        apk_size_ > 0 ? std::min(static_cast<float>(downloaded_) / static_cast<float>(apk_size_), 1.0f) : 0;
    char percent[16];  // always with two places, so that it doesn't jump
    std::snprintf(percent, sizeof percent, "%.2f%%", share * 100 + 0.01);
    txt_bar->SetValue(share < 0.9999f ? percent : "100%");
    download_bar->SetValue(share);
}

void DownloadApkUI::DownLoadFinish(const engine::HttpReply& reply) {
    if (!reply.Ok()) return SetState(State::Failed, "下载中断了，请再试一次。");
    close_action_ = {};
    Object().SetActive(false);
    if (const Install install = std::exchange(install_action_, {})) install(path_);
}

void DownloadApkUI::OnClose() {
    install_action_ = {};
    Object().SetActive(false);
    if (const Callback<void()> close = std::exchange(close_action_, {})) close();
}

}  // namespace game
