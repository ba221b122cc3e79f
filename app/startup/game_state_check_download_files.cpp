#include "app/startup/game_state_check_download_files.h"

#include "app/platform/sdk_manager.h"
#include "app/startup/main_fest_check_manager.h"
#include "app/startup/packed_videos.h"
#include "base/md5_utils.h"
#include "base/storage/file_system.h"
#include "config/constants/define.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/scene/runtime.h"

namespace game {

using tolvi::DownLoadManager;

namespace {

bool IsWhole(const FileVO& file, const engine::Bytes& content) {
    return tolvi::MD5Utils::hex_md5(engine::AsText(content)) == file.md5;
}

}  // namespace

void GameStateCheckDownloadFiles::Begin() {
    ShowStep("检查游戏文件");
    ShowProgress(0);
    const MainfestVO manifest = MainFestCheckManager::GetCurrentMainfestVO().value_or(MainfestVO());
    {
        const std::lock_guard lock(mutex_);
        ++round_;
        waiting_.clear();
        running_ = failures_ = 0;
        wait_ = 0;
        for (const FileVO& file : manifest.files) {
            if (!IsAvpk(file.url)) waiting_.push_back({file});
            if (file.path.find("loading.bytes") != std::string::npos &&
                !DownLoadManager::Instance().HasCache(file.url)) {
                tolvi::FileSystem::SaveEncryptionDB(std::string(DEFINE::NEED_DOWNLOAD_AB),
                                                    "need_download_ab");
            }
        }
        total_ = left_ = static_cast<int>(waiting_.size());
    }
    BeginRequest();
}

void GameStateCheckDownloadFiles::BeginRequest() {
    int64_t round = 0;
    while (const std::optional<Wanted> wanted = TakeNext(round)) {
        DownLoadManager::Instance().DownloadFiles(
            wanted->file.url, DownLoadManager::Cache::Use,
            [this, round, wanted = *wanted](const std::string&, const tolvi::DownloadedData& data) {
                OnFile(round, wanted, data);
            },
            DownLoadManager::CallBackOn::OtherThread);
    }
}

auto GameStateCheckDownloadFiles::TakeNext(int64_t& round) -> std::optional<Wanted> {
    const std::lock_guard lock(mutex_);
    if (running_ == MAX_DOWNLOAD_LIMIT || waiting_.empty() || wait_ > 0) return std::nullopt;
    Wanted next = std::move(waiting_.front());
    waiting_.pop_front();
    ++running_;
    round = round_;
    return next;
}

void GameStateCheckDownloadFiles::OnFile(int64_t round, Wanted wanted, const tolvi::DownloadedData& data) {
    const bool is_whole = data && IsWhole(wanted.file, *data);
    if (data && !is_whole) {
        engine::LogWarning("a file is damaged: ", wanted.file.path);
        DownLoadManager::Instance().ClearDownloadCache(wanted.file.url);
    }
    {
        const std::lock_guard lock(mutex_);
        if (round != round_) return;
        --running_;
        if (is_whole) {
            failures_ = 0;
            --left_;
        } else {
            // Only the device's own copies can be replaced without a wait.
            if (!data || wanted.is_fetched) {
                ++failures_;
                wait_ = pause;
            }
            wanted.is_fetched = true;
            waiting_.push_back(std::move(wanted));
        }
    }
    BeginRequest();
}

void GameStateCheckDownloadFiles::Update() {
    bool must_tell = false, can_go_on = false;
    int done = 0;
    {
        const std::lock_guard lock(mutex_);
        done = total_ - left_;
        if (left_ > 0 && failures_ >= most_failures) {
            ++round_;  // until the player says so
            waiting_.clear();
            failures_ = 0;
            must_tell = true;
        } else if (wait_ > 0) {
            wait_ -= engine::Runtime::Current().Clock().real_delta;
            can_go_on = wait_ <= 0;
        }
    }
    ShowStep(engine::Concat(" 检查游戏文件中,请稍后...", done, "/", total_));
    ShowProgress(total_ == 0 ? 1 : static_cast<float>(done) / static_cast<float>(total_));
    if (must_tell) Fail("下载失败", "游戏资源下载失败，请检查网络后重试");
    if (can_go_on) BeginRequest();
    if (done == total_) self.SetState("GAME_STATE_LOADFILES");
}

void GameStateCheckDownloadFiles::Exit() {
    {
        const std::lock_guard lock(mutex_);
        ++round_;
        waiting_.clear();
    }
    SDKManager::OnEventObject("eventID_2", R"({"download_finish":"1"})");
    StartUpState::Exit();
}

}  // namespace game
