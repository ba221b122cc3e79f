#include "app/startup/game_state_load_files.h"

#include <algorithm>

#include "app/battles/battle_spawn_files.h"
#include "app/scripts/yvk_bridge_manager.h"
#include "app/startup/main_fest_check_manager.h"
#include "base/storage/manifest_data.h"
#include "base/string_data.h"
#include "config/constants/define.h"
#include "config/managers/battles/map_data_config_manager.h"
#include "config/managers/battles/parallel_behavior_config_manager.h"
#include "config/managers/lobby/image_mainfest_config_manager.h"
#include "config/managers/lobby/start_documents.h"
#include "config/managers/table_loaders.h"
#include "engine/core/log.h"

namespace game {

namespace {

// What the manifest lists, by the folders that tell what a file is.
struct FileGroups {
    std::vector<std::string> texts;
    std::vector<FileVO> maps, spawns, behaviors, script_tables;
    std::string scripts;  // an address; empty when there are none
    std::vector<std::pair<const TableLoader*, std::string>> tables;

    explicit FileGroups(const MainfestVO& manifest) {
        for (const FileVO& file : manifest.files) {
            const std::string_view name = GetFileName(file);
            if (IsStringFile(file)) {
                texts.push_back(file.url);
            } else if (IsMapPointPath(file)) {
                maps.push_back(file);
            } else if (IsBattleConfigPath(file)) {
                spawns.push_back(file);
            } else if (IsBehaviorPath(file)) {
                behaviors.push_back(file);
            } else if (IsActivityPath(file)) {
                script_tables.push_back(file);
            } else if (name == "yvk_code.bytes") {
                scripts = file.url;
            } else if (const auto loader =
                           std::find_if(TableLoaders().begin(), TableLoaders().end(),
                                        [&](const TableLoader& one) { return one.file == name; });
                       loader != TableLoaders().end()) {
                tables.emplace_back(&*loader, file.url);
            }
        }
    }
};

}  // namespace

void GameStateLoadFiles::Begin() {
    ShowStep(" 文件读取中,请稍后...");
    ShowProgress(0);
    LoadConfigData(MainFestCheckManager::GetCurrentMainfestVO().value_or(MainfestVO()));
}

void GameStateLoadFiles::LoadConfigData(const MainfestVO& manifest) {
    const FileGroups files(manifest);
    const std::string pictures = DEFINE::CDN_IMAGE_MAINFEST_URL();
    const auto loading = loading_ = std::make_shared<Loading>();
    loading->waiting = {pictures};
    loading->waiting.insert(files.texts.begin(), files.texts.end());
    for (const auto* group : {&files.behaviors, &files.script_tables}) {
        for (const FileVO& file : *group) loading->waiting.insert(file.url);
    }
    if (!files.scripts.empty()) loading->waiting.insert(files.scripts);
    for (const auto& [loader, url] : files.tables) {
        if (loader->at_start == AtStart::Wait) loading->waiting.insert(url);
    }
    loading->total = loading->waiting.size();

    const auto loaded = [loading](bool success, const std::string& url) {
        loading->LoadManifestCallBack(success, url);
    };
    for (const auto& [loader, url] : files.tables) loader->manager().LoadBytesDataFromURL(url, loaded);
    tolvi::StringData::Instance().LoadDataFromURL(files.texts, "cn", tolvi::StringData::DirtyWords::Skip,
                                                  loaded);
    ParallelBehaviorConfigManager::Instance().LoadDataFromURL(files.behaviors, loaded);
    ImageMainfestConfigManager::Instance().LoadBytesDataFromURL(pictures, loaded);
    YVKBridgeManager& scripts = YVKBridgeManager::Instance();
    if (!files.scripts.empty()) scripts.LoadHotFixCodeFormURL(files.scripts, loaded);
    scripts.LoadDataFromURL(files.script_tables, loaded);
    MapDataConfigManager::Instance().LoadDataFromURL(files.maps);
    BattleSpawnFiles::Instance().LoadDataFromURL(files.spawns);
}

void GameStateLoadFiles::Loading::LoadManifestCallBack(bool success, const std::string& url) {
    if (!success) engine::LogError("表格初始化失败   ", url);
    const std::lock_guard lock(mutex);
    if (waiting.erase(url) && !success) has_failed = true;
}

void GameStateLoadFiles::Update() {
    if (!loading_) return;
    {
        const std::lock_guard lock(loading_->mutex);
        const size_t left = loading_->waiting.size();
        ShowProgress(static_cast<float>(loading_->total - left) / static_cast<float>(loading_->total));
        if (left > 0) return;
    }
    // What is whole comes from the device when the player tries again.
    if (std::exchange(loading_, nullptr)->has_failed) {
        Fail("下载失败", "游戏资源读取失败，请重试");
    } else {
        self.SetState("GAME_STATE_CHECK_DOWNLOAD_VIDEO");
    }
}

}  // namespace game
