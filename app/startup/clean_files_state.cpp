#include "app/startup/clean_files_state.h"

#include <utility>

#include "app/assets/asset_bundles.h"
#include "app/assets/bundle_cache.h"
#include "app/game.h"
#include "config/constants/define.h"
#include "config/managers/lobby/resource_config_managers.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"
#include "engine/io/preferences.h"

namespace game {

void GameStateCleanFiles::Begin() {
    ShowStep(" 检查游戏缓存垃圾中,请稍后...");
    ShowProgress(0);
    std::vector<std::string> duty_files = FindDutyFiles();
    total_clean_count_ = duty_files.size();
    if (duty_files.empty()) {
        Finish();
    } else {
        DoClean(std::move(duty_files));
    }
}

// Only now: a client that is ended before cleans at its next start.
void GameStateCleanFiles::Finish() {
    engine::Preferences& preferences = engine::Preferences::Shared();
    preferences.SetInt(DEFINE::CLINET_VERSION_KEY, DEFINE::CLIENT_VERSION);
    preferences.SetText(DEFINE::AB_VERSION_KEY, DEFINE::CURRENT_AB_VERSION.Get());
    preferences.Save();
    game.documents.GotoGameStateLogo();
}

std::vector<std::string> GameStateCleanFiles::FindDutyFiles() {
    std::vector<std::string> keys;
    for (const DownloadExpandVO& download : LoadingConfigManager::Instance().GetDownloadConfigList()) {
        keys.insert(keys.end(), download.assets.begin(), download.assets.end());
    }
    std::vector<std::string> files;
    const std::map<std::string, AssetBundleVO> needed = AssetBundles::Instance().GetAllAssetBundle(keys);
    const std::string folder = encryptedCachePath();
    // A catalogue that knows none of them says nothing about what is there.
    if (needed.empty() || !engine::FolderExists(folder)) return files;
    for (const std::string& name : engine::ListFiles(folder)) {
        if (!needed.contains(name)) files.push_back(folder + "/" + name);
    }
    return files;
}

void GameStateCleanFiles::DoClean(std::vector<std::string> duty_files) {
    current_clean_count_ = std::make_shared<std::atomic<size_t>>(0);
    engine::WorkerPool::Shared().Post([count = current_clean_count_, duty_files = std::move(duty_files)] {
        for (const std::string& file : duty_files) {
            engine::DeleteFile(file);
            ++*count;
        }
    });
}

void GameStateCleanFiles::Update() {
    if (total_clean_count_ == 0) return;
    ShowStep(" 清理缓存垃圾中...");
    const size_t cleaned = *current_clean_count_;
    ShowProgress(static_cast<float>(cleaned) / static_cast<float>(total_clean_count_));
    if (cleaned < total_clean_count_) return;
    total_clean_count_ = 0;
    Finish();
}

}  // namespace game
