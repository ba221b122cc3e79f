#include "app/assets/duty_files.h"

#include <map>
#include <utility>

#include "app/assets/asset_bundles.h"
#include "app/assets/bundle_cache.h"
#include "config/managers/lobby/resource_config_managers.h"
#include "engine/core/main_thread.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"

namespace game {

namespace {

DutyFiles Unneeded(const std::string& folder, const std::map<std::string, AssetBundleVO>& needed) {
    DutyFiles found;
    // A catalogue that knows none of them says nothing about what is there.
    if (needed.empty() || !engine::FolderExists(folder)) return found;
    for (const std::string& name : engine::ListFiles(folder)) {
        if (needed.contains(name)) continue;
        found.files.push_back(folder + "/" + name);
        found.size += engine::FileSize(found.files.back()).value_or(0);
    }
    return found;
}

}  // namespace

void FindDutyFiles(const engine::Callback<void(const DutyFiles& found)>& done) {
    std::vector<std::string> keys;
    for (const DownloadExpandVO& download : LoadingConfigManager::Instance().GetDownloadConfigList()) {
        keys.insert(keys.end(), download.assets.begin(), download.assets.end());
    }
    engine::WorkerPool::Shared().Post(
        [done, folder = encryptedCachePath(), needed = AssetBundles::Instance().GetAllAssetBundle(keys)] {
            DutyFiles found = Unneeded(folder, needed);
            engine::MainThread::Post([done, found = std::move(found)] { done(found); });
        });
}

std::shared_ptr<const std::atomic<size_t>> DeleteDutyFiles(DutyFiles found) {
    auto deleted = std::make_shared<std::atomic<size_t>>(0);
    engine::WorkerPool::Shared().Post([deleted, files = std::move(found.files)] {
        for (const std::string& file : files) {
            engine::DeleteFile(file);
            ++*deleted;
        }
    });
    return deleted;
}

}  // namespace game
