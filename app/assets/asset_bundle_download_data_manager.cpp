#include "app/assets/asset_bundle_download_data_manager.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>
#include <vector>

#include "app/assets/asset_bundles.h"
#include "app/assets/download_events.h"
#include "app/services/disk_space.h"
#include "config/constants/define.h"
#include "config/managers/lobby/resource_config_managers.h"
#include "engine/core/log.h"
#include "engine/io/device.h"
#include "engine/scene/runtime.h"

namespace game {

namespace {

// Of an entry by its label, or of the asset with this key.
std::vector<std::string> AssetsOf(const std::string& key) {
    const DownloadExpandVO* entry = LoadingConfigManager::Instance().GetIsDownload(key);
    return entry ? entry->assets : std::vector{key};
}

int64_t MissingOf(const std::string& key, std::deque<AssetBundleVO>& missing) {
    return AssetBundles::Instance().GetNeedDownLoadAssetBundle(AssetsOf(key), missing);
}

double Now() {
    return engine::Runtime::Current().Clock().real_total;
}

}  // namespace

void AssetBundleDownloadDataManager::Init() {
    if (std::exchange(is_init_, true)) return;
    is_pause_download_ = engine::NetworkReachability() == engine::Network::MobileData;
    CheckDownloadBundle();
    CheckImageDownload();
    CheckStartDownload();
}

void AssetBundleDownloadDataManager::Clear() {
    if (handle_) std::exchange(handle_, nullptr)->Clear();
    images_.StopDownload();
    running_.reset();
    failures_ = 0;
    next_try_ = 0;
    entries_.Clear();
    queue_.clear();
    is_init_ = false;
}

void AssetBundleDownloadDataManager::Update(bool is_in_lobby) {
    const bool was_running = running_.has_value();
    if (std::exchange(is_in_lobby_, is_in_lobby) != is_in_lobby) {
        is_in_lobby ? GoOn() : DownloadStop();
    }
    if (!running_ && failures_ > 0) CheckStartDownload();
    if (running_.has_value() != was_running) EVENT_DEFINE::DOWNLOAD_CENTER_UPDATE.Raise();
    DownloadSizeUpdate();
}

void AssetBundleDownloadDataManager::DownloadSizeUpdate() {
    DownloadVO* const entry = running_ ? entries_.Find(running_->label) : nullptr;
    if (!entry) return;
    const int64_t received = handle_ ? handle_->DownloadedBytes() : images_.GetCurrentDownloadImageSize();
    entry->current_download_size = std::min(received, entry->need_size - entry->download_size);
}

// ---- what is missing

void AssetBundleDownloadDataManager::CheckDownloadBundle() {
    for (const DownloadExpandVO& download : LoadingConfigManager::Instance().GetDownloadConfigList()) {
        if (download.label == DEFINE::PRE_DOWNLOAD_LABLE_KEY) continue;
        std::deque<AssetBundleVO> missing;
        const int64_t size = MissingOf(download.label, missing);
        DownloadVO* entry = entries_.Find(download.label);
        if (!entry) {
            if (missing.empty()) continue;
            entries_.Add(download.label, {.url = download.label, .need_size = size});
            queue_.push_back(download.label);
            entry = entries_.Find(download.label);
        }
        entry->is_download_finish = missing.empty();
        entry->SetMissing(size);
    }
    std::erase_if(queue_, [this](const std::string& label) {
        const DownloadVO* entry = entries_.Find(label);
        return !entry || entry->is_download_finish;
    });
}

void AssetBundleDownloadDataManager::CheckImageDownload() {
    images_.DoCheckImage([this](int64_t size) {
        const std::string label(IMAGE_URL);
        if (size == 0) return;
        if (!entries_.Has(label))
            entries_.Add(label, {.url = label, .need_size = size, .is_asset_bundle = false});
        entries_.Find(label)->SetMissing(size);
        if (std::find(queue_.begin(), queue_.end(), label) == queue_.end()) queue_.push_back(label);
        CheckStartDownload();
        EVENT_DEFINE::DOWNLOAD_CENTER_UPDATE.Raise();
    });
}

bool AssetBundleDownloadDataManager::IsDownloadFile(const std::string& key, int64_t& size) const {
    std::deque<AssetBundleVO> missing;
    size = MissingOf(key, missing);
    return missing.empty();
}

std::deque<std::string> AssetBundleDownloadDataManager::GetDownloadList() const {
    std::deque<std::string> all = queue_;
    if (running_ && entries_.Has(running_->label)) {
        std::erase(all, running_->label);
        all.push_front(running_->label);
    }
    return all;
}

int64_t AssetBundleDownloadDataManager::TotalDownloadSize() const {
    int64_t size = 0;
    for (const auto& [label, entry] : entries_) size += entry.need_size;
    return size;
}

int64_t AssetBundleDownloadDataManager::GetCurrentDownloadSize() const {
    int64_t size = 0;
    for (const auto& [label, entry] : entries_) size += entry.Done();
    return size;
}

float AssetBundleDownloadDataManager::DownloadProgress() const {
    const int64_t total = TotalDownloadSize();
    return total > 0 ? static_cast<float>(GetCurrentDownloadSize()) / static_cast<float>(total) : 0;
}

// ---- one after the other

void AssetBundleDownloadDataManager::GoOn() {
    next_try_ = 0;
    CheckStartDownload();
}

void AssetBundleDownloadDataManager::CheckStartDownload() {
    if (running_ || queue_.empty() || is_pause_download_ || !is_in_lobby_ || Now() < next_try_) return;
    running_ = DownloadBundleInstance{.url = queue_.front(), .label = queue_.front()};
    queue_.pop_front();
    DoDownload();
}

void AssetBundleDownloadDataManager::DoDownload() {
    if (running_->url == IMAGE_URL) {
        images_.DoCheckImage([this](int64_t size) {
            if (!GetIsDownloading(IMAGE_URL)) return;
            entries_.Find(std::string(IMAGE_URL))->SetMissing(size);
            if (EndForLackOfSpace(size)) return;
            images_.StartDownload([this](bool all_have_come) { DownloadFinishCallBack(all_have_come); });
        });
        return;
    }
    std::deque<AssetBundleVO> missing;
    const int64_t size = MissingOf(running_->url, missing);
    if (missing.empty()) return DownloadFinishCallBack(true);
    if (EndForLackOfSpace(size)) return;
    engine::LogInfo("downloading ", running_->url);
    handle_ = AssetBundles::DownLoadAssetBundle(DEFINE::BUNDLE_CDN_PATH(DEFINE::CURRENT_AB_VERSION.Get()),
                                                std::move(missing));
    handle_->WhenDone([this, started = std::weak_ptr(handle_)] {
        const auto handle = started.lock();
        if (handle && handle == handle_) DownloadFinishCallBack(handle->Succeeded());
    });
    handle_->Start();
}

// What can't be saved would be fetched again and again, which some players pay for.
bool AssetBundleDownloadDataManager::EndForLackOfSpace(int64_t size) {
    if (HasRoomFor(size)) return false;
    is_pause_download_ = lacks_space_ = true;
    DownloadFinishCallBack(false);
    return true;
}

void AssetBundleDownloadDataManager::DownloadFinishCallBack(bool has_come) {
    DownloadSizeUpdate();
    if (handle_) AssetBundles::Instance().UseNewBundles();  // also when only some have come
    handle_ = nullptr;
    const DownloadBundleInstance finished = *std::exchange(running_, std::nullopt);
    failures_ = has_come ? 0 : failures_ + 1;
    if (!has_come) engine::LogWarning("can't download ", finished.url);
    DownloadVO* const entry = entries_.Find(finished.url);
    if (entry && has_come) {
        entry->is_download_finish = true;
        entry->download_size = entry->need_size;
        entry->current_download_size = 0;
    } else if (entry && entry->is_asset_bundle) {
        queue_.push_front(finished.url);
        next_try_ = std::numeric_limits<double>::infinity();
    } else if (entry) {
        constexpr double longest_pause = 300;  // seconds
        queue_.push_back(finished.url);
        next_try_ = Now() + std::min(std::exp2(failures_), longest_pause);
    }
    CheckDownloadBundle();
    if (finished.url == IMAGE_URL) {
        EVENT_DEFINE::DOWNLOAD_IMAGE_FINISH.Raise();
    } else {
        EVENT_DEFINE::DOWNLOAD_FILE_FINISH.Raise(finished.url, has_come);
    }
    EVENT_DEFINE::DOWNLOAD_BUNDLE_FINISH.Raise(finished.url, has_come);
    if (queue_.empty() && !running_) EVENT_DEFINE::DOWNLOAD_FILE_ALL_FINISH.Raise();
    CheckStartDownload();
    EVENT_DEFINE::DOWNLOAD_CENTER_UPDATE.Raise();
}

// What runs begins anew later; whole bundles that have come stay.
void AssetBundleDownloadDataManager::DownloadStop() {
    if (!running_) return;
    DownloadSizeUpdate();
    const DownloadBundleInstance stopped = *std::exchange(running_, std::nullopt);
    if (handle_) std::exchange(handle_, nullptr)->Clear();
    if (entries_.Has(stopped.url)) queue_.push_front(stopped.url);
    if (stopped.url == IMAGE_URL) images_.StopDownload();
    AssetBundles::Instance().UseNewBundles();
    CheckDownloadBundle();
}

void AssetBundleDownloadDataManager::FindMissing() {
    DownloadStop();
    for (const auto& [label, entry] : entries_) {
        int64_t size = 0;
        const bool is_waiting = std::ranges::find(queue_, label) != queue_.end();
        if (entry.is_asset_bundle && !is_waiting && !IsDownloadFile(label, size)) queue_.push_back(label);
    }
    AssetBundles::Instance().UseNewBundles();
    CheckDownloadBundle();
    CheckStartDownload();
    EVENT_DEFINE::DOWNLOAD_CENTER_UPDATE.Raise();
}

// ---- steering

void AssetBundleDownloadDataManager::SetPauseDownload(bool pause) {
    is_pause_download_ = pause;
    pause ? DownloadStop() : GoOn();
    EVENT_DEFINE::DOWNLOAD_CENTER_UPDATE.Raise();
}

void AssetBundleDownloadDataManager::DownloadTop(const std::string& label) {
    std::erase(queue_, label);
    queue_.push_front(label);
    EVENT_DEFINE::DOWNLOAD_CENTER_UPDATE.Raise();
}

void AssetBundleDownloadDataManager::DownloadBundle(const std::string& url, const std::string& label) {
    DownloadStop();
    std::erase(queue_, url);
    next_try_ = 0;
    running_ = DownloadBundleInstance{.url = url, .label = label};
    DoDownload();
    EVENT_DEFINE::DOWNLOAD_CENTER_UPDATE.Raise();
}

void AssetBundleDownloadDataManager::BundleStop() {
    DownloadStop();
    CheckStartDownload();
    EVENT_DEFINE::DOWNLOAD_CENTER_UPDATE.Raise();
}

}  // namespace game

INSTANCE(game::AssetBundleDownloadDataManager)
