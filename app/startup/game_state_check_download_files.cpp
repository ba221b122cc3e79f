#include "app/startup/game_state_check_download_files.h"

#include "app/platform/sdk_manager.h"
#include "app/startup/main_fest_check_manager.h"
#include "app/startup/packed_videos.h"
#include "base/storage/file_system.h"
#include "config/constants/define.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"

namespace game {

using tolvi::DownLoadManager;

void GameStateCheckDownloadFiles::Begin() {
    ShowStep("检查游戏文件");
    ShowProgress(0);
    ++round_;
    need_download_files_.clear();
    running_ = failures_ = 0;
    wait_ = 0;
    const MainfestVO manifest = MainFestCheckManager::GetCurrentMainfestVO().value_or(MainfestVO());
    for (const FileVO& file : manifest.files) {
        if (IsAvpk(file.url) || DownLoadManager::Instance().HasCache(file.url)) continue;
        need_download_files_.push_back(file.url);
        if (file.path.find("loading.bytes") != std::string::npos) {
            tolvi::FileSystem::SaveEncryptionDB(std::string(DEFINE::NEED_DOWNLOAD_AB), "need_download_ab");
        }
    }
    total_ = left_ = static_cast<int>(need_download_files_.size());
    if (left_ == 0) {
        self.SetState("GAME_STATE_LOADFILES");
    } else {
        BeginRequest();
        ShowCount();
    }
}

void GameStateCheckDownloadFiles::BeginRequest() {
    while (running_ < MAX_DOWNLOAD_LIMIT && !need_download_files_.empty()) {
        const std::string url = std::move(need_download_files_.front());
        need_download_files_.pop_front();
        ++running_;
        DownLoadManager::Instance().DownloadFiles(
            url, DownLoadManager::Cache::Use,
            [this, round = round_](const std::string& file, const tolvi::DownloadedData& data) {
                OnFile(round, file, data);
            });
    }
}

void GameStateCheckDownloadFiles::OnFile(int64_t round, const std::string& url,
                                         const tolvi::DownloadedData& data) {
    if (round != round_) return;
    --running_;
    if (data) {
        failures_ = 0;
        if (--left_ == 0) return self.SetState("GAME_STATE_LOADFILES");
        if (wait_ <= 0) BeginRequest();
        return;
    }
    need_download_files_.push_back(url);
    wait_ = pause;
    if (++failures_ == most_failures) {
        ++round_;  // until the player says so
        Fail("下载失败", "游戏资源下载失败，请检查网络后重试");
    }
}

void GameStateCheckDownloadFiles::Update() {
    if (wait_ > 0) {
        wait_ -= engine::Runtime::Current().Clock().real_delta;
        if (wait_ <= 0 && failures_ < most_failures) BeginRequest();
    }
    if (left_ > 0) ShowCount();
}

void GameStateCheckDownloadFiles::ShowCount() {
    const int done = total_ - left_;
    ShowStep(engine::Concat(" 检查游戏文件中,请稍后...", done, "/", total_));
    ShowProgress(static_cast<float>(done) / static_cast<float>(total_));
}

void GameStateCheckDownloadFiles::Exit() {
    ++round_;
    need_download_files_.clear();
    SDKManager::OnEventObject("eventID_2", R"({"download_finish":"1"})");
    StartUpState::Exit();
}

}  // namespace game
