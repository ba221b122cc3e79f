#include "app/battles/battle_spawn_files.h"

#include <utility>

#include "battle/loop/battle_config_manager.h"
#include "config/managers/lobby/download_record.h"
#include "config/managers/lobby/start_documents.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"

namespace game {

void BattleSpawnFiles::LoadDataFromURL(const std::vector<FileVO>& files) {
    for (const FileVO& file : files) urls_[std::string(GetFileKey(file))] = file.url;
}

void BattleSpawnFiles::InitBattleSpawnsData(const std::string& spawns_path,
                                            std::function<void(bool success)> loaded) {
    Load(spawns_path, [loaded = std::move(loaded)](const Waves& waves) {
        if (waves) BattleConfigManager::Instance().AddConfigData(*waves);
        loaded(waves != nullptr);
    });
}

void BattleSpawnFiles::Load(const std::string& spawns_path, std::function<void(Waves waves)> loaded) {
    const int64_t call = ++latest_;
    const auto url = urls_.find(spawns_path);
    if (url == urls_.end()) {
        engine::LogError("there are no waves ", spawns_path);
        return loaded(nullptr);
    }
    const auto take = [this, call, loaded](const Waves& waves) {
        engine::MainThread::Post([this, call, loaded, waves] {
            if (call == latest_) loaded(waves);
        });
    };
    DownloadRecord<BattleSpawnsConfigVO>(url->second, take);
}

}  // namespace game

INSTANCE(game::BattleSpawnFiles)
