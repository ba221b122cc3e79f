#include "app/assets/image_download_manager.h"

#include <utility>

#include "base/storage/download_manager.h"
#include "config/constants/define.h"
#include "config/managers/lobby/image_mainfest_config_manager.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/core/worker_pool.h"

namespace game {

void ImageDownloadManager::DoCheckImage(const engine::Callback<void(int64_t size)>& done) {
    StopDownload();
    const auto look = [this, run = run_, done,
                       published = ImageMainfestConfigManager::Instance().GetConfgVO(),
                       root = DEFINE::CDN_IMAGE_URL()] {
        std::deque<Image> missing;
        int64_t size = 0;
        const ImageFileCacheManager& cache = ImageMainfestConfigManager::Instance().imageFileCacheManager;
        if (published) {
            for (const auto& [name, image] : published->files) {
                const std::string url = root + image.path;
                // What the host lacks isn't asked for again in this run.
                if (cache.HasCache(url) || tolvi::DownLoadManager::Instance().IsUnknown(url)) continue;
                missing.push_back({.path = image.path, .size = image.file_size});
                size += image.file_size;
            }
        }
        engine::MainThread::Post([this, run, done, size, missing = std::move(missing)] {
            if (run_ != run) return;
            queue_ = missing;
            received_ = 0;
            done(size);
        });
    };
    engine::WorkerPool::Shared().Post(look);
}

void ImageDownloadManager::StartDownload(const engine::Callback<void(bool)>& done) {
    ++run_;
    running_ = 0;
    all_have_come_ = true;
    done_ = done;
    BeginRequest();
}

void ImageDownloadManager::StopDownload() {
    ++run_;
    queue_.clear();
    done_ = {};
}

void ImageDownloadManager::BeginRequest() {
    constexpr size_t at_once = 10;
    while (running_ < at_once && !queue_.empty()) {
        const Image image = std::move(queue_.front());
        queue_.pop_front();
        ++running_;
        tolvi::DownLoadManager::Instance().DownloadFiles(
            DEFINE::CDN_IMAGE_URL() + image.path,
            ImageMainfestConfigManager::Instance().imageFileCacheManager,
            [this, run = run_, image](const std::string& url, const tolvi::DownloadedData& data) {
                if (run_ != run) return;
                const bool has_come = data && !data->empty();
                if (has_come) received_ += image.size;
                all_have_come_ =
                    all_have_come_ && (has_come || tolvi::DownLoadManager::Instance().IsUnknown(url));
                --running_;
                BeginRequest();
            });
    }
    if (running_ == 0 && done_) std::exchange(done_, {})(all_have_come_);
}

}  // namespace game
