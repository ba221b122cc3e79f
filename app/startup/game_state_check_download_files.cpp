#include "app/startup/game_state_check_download_files.h"

#include <deque>
#include <mutex>
#include <optional>
#include <string>

#include "app/films/avpk_sources.h"
#include "app/platform/sdk_manager.h"
#include "app/startup/main_fest_check_manager.h"
#include "base/md5_utils.h"
#include "base/storage/download_manager.h"
#include "base/storage/file_system.h"
#include "config/constants/define.h"
#include "config/records/downloads.h"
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

// One round of it. The threads of the downloads hold it, so that it may outlive its state.
class GameStateCheckDownloadFiles::Fetching : public std::enable_shared_from_this<Fetching> {
  public:
    explicit Fetching(const MainfestVO& manifest) {
        for (const FileVO& file : manifest.files) {
            if (!VideoAvpkSource::IsAvpk(file.url)) waiting_.push_back({file});
        }
        total = left_ = static_cast<int>(waiting_.size());
    }

    void BeginRequests() {
        while (const std::optional<Wanted> wanted = TakeNext()) {
            DownLoadManager::Instance().DownloadFiles(
                wanted->file.url, DownLoadManager::Cache::Use,
                [self = shared_from_this(), wanted = *wanted](
                    const std::string&, const tolvi::DownloadedData& data) { self->OnFile(wanted, data); },
                DownLoadManager::CallBackOn::OtherThread);
        }
    }

    enum class Outcome { Going, Done, Failed };
    // Once a frame.
    Outcome Update(double seconds) {
        {
            const std::lock_guard lock(mutex_);
            if (left_ == 0) return Outcome::Done;
            if (failures_ >= most_failures) return Outcome::Failed;
            if (wait_ <= 0) return Outcome::Going;
            wait_ -= seconds;
        }
        BeginRequests();
        return Outcome::Going;
    }
    int Done() const {
        const std::lock_guard lock(mutex_);
        return total - left_;
    }
    void Stop() {
        const std::lock_guard lock(mutex_);
        waiting_.clear();
        is_stopped_ = true;
    }

    int total = 0;

  private:
    static constexpr int MAX_DOWNLOAD_LIMIT = 20;
    static constexpr int most_failures = 3;  // in a row
    static constexpr double pause = 1;       // seconds after a failure

    struct Wanted {
        FileVO file;
        bool is_fetched = false;  // what was in the cache is no good
    };

    std::optional<Wanted> TakeNext() {
        const std::lock_guard lock(mutex_);
        if (running_ == MAX_DOWNLOAD_LIMIT || waiting_.empty() || wait_ > 0) return std::nullopt;
        Wanted next = std::move(waiting_.front());
        waiting_.pop_front();
        ++running_;
        return next;
    }

    // On a thread of the downloads.
    void OnFile(Wanted wanted, const tolvi::DownloadedData& data) {
        const bool is_whole = data && IsWhole(wanted.file, *data);
        if (data && !is_whole) {
            engine::LogWarning("a file is damaged: ", wanted.file.path);
            DownLoadManager::Instance().ClearDownloadCache(wanted.file.url);
        }
        {
            const std::lock_guard lock(mutex_);
            --running_;
            if (is_stopped_) return;
            if (is_whole) {
                failures_ = 0;
                --left_;
            } else {
                // Only the device's own copies can be replaced without a wait. A line that breaks ends all
                // that is on its way, which is one failure.
                if (!data || wanted.is_fetched) {
                    if (wait_ <= 0) ++failures_;
                    wait_ = pause;
                }
                wanted.is_fetched = true;
                waiting_.push_back(std::move(wanted));
            }
        }
        BeginRequests();
    }

    mutable std::mutex mutex_;
    std::deque<Wanted> waiting_;
    int left_ = 0;
    int running_ = 0;
    int failures_ = 0;
    double wait_ = 0;  // seconds until the next request
    bool is_stopped_ = false;
};

void GameStateCheckDownloadFiles::Begin() {
    ShowStep("检查游戏文件");
    ShowProgress(0);
    const MainfestVO manifest = MainFestCheckManager::GetCurrentMainfestVO().value_or(MainfestVO());
    for (const FileVO& file : manifest.files) {
        if (file.path.find("loading.bytes") == std::string::npos) continue;
        if (DownLoadManager::Instance().HasCache(file.url)) continue;
        tolvi::FileSystem::SaveEncryptionDB(std::string(DEFINE::NEED_DOWNLOAD_AB), "need_download_ab");
    }
    files_ = std::make_shared<Fetching>(manifest);
    files_->BeginRequests();
}

void GameStateCheckDownloadFiles::Update() {
    if (!files_) return;
    const Fetching::Outcome outcome = files_->Update(engine::Runtime::Current().Clock().real_delta);
    const int done = files_->Done(), total = files_->total;
    ShowStep(engine::Concat(" 检查游戏文件中,请稍后...", done, "/", total));
    ShowProgress(total == 0 ? 1 : static_cast<float>(done) / static_cast<float>(total));
    if (outcome == Fetching::Outcome::Done) {
        self.SetState("GAME_STATE_LOADFILES");
    } else if (outcome == Fetching::Outcome::Failed) {
        std::exchange(files_, nullptr)->Stop();
        Fail("下载失败", "游戏资源下载失败，请检查网络后重试");
    }
}

void GameStateCheckDownloadFiles::Exit() {
    if (files_) std::exchange(files_, nullptr)->Stop();
    SDKManager::OnEventObject("eventID_2", R"({"download_finish":"1"})");
    StartUpState::Exit();
}

}  // namespace game
