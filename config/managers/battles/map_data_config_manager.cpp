/*
 * Loads battle maps with their cameras and keeps them by key until Clear. LoadDataFromURL has to
 * come first, since InitMapData and LoadCamera look up their files in urls_. InitMapData fetches
 * the map and hands it to LoadCamera, which alone puts the finished BattleMapData into maps_,
 * where GetMap finds it. One mutex guards both tables; it is held for a lookup or a store, not
 * during a download or a callback.
 */
#include "config/managers/battles/map_data_config_manager.h"

#include "config/managers/lobby/download_record.h"
#include "config/managers/lobby/start_documents.h"
#include "engine/core/log.h"

namespace game {

using engine::Fixed;
using engine::FixedVec3;

CustomMapPointsData::CustomMapPointsData(const MapDataConfigVO& map) {
    const auto count = static_cast<int32_t>(map.paths.Count());
    // The headers fill the first `count` places, so the points begin right behind them. Two paths
    // of 3 and 2 points give the headers (2, 3, 2) and (5, 2, 2), and a list of 7 entries.
    int32_t first = count;
    for (const auto& [name, path] : map.paths) {
        const auto points = static_cast<int32_t>(path.points.size());
        path_array_query.Add(name, static_cast<int32_t>(path_array.size()));
        path_array.push_back({Fixed(first), Fixed(points), Fixed(count)});
        first += points;
    }
    // Has to walk the paths in the same order as the loop above, or the headers would lead to
    // points of other paths.
    for (const auto& [name, path] : map.paths) {
        path_array.insert(path_array.end(), path.points.begin(), path.points.end());
    }
}

void MapDataConfigManager::LoadDataFromURL(const std::vector<FileVO>& files) {
    const std::lock_guard lock(mutex_);
    for (const FileVO& file : files) urls_[std::string(GetFileKey(file))] = file.url;
}

std::string MapDataConfigManager::FindUrl(std::string_view name) const {
    const std::lock_guard lock(mutex_);
    const auto found = urls_.find(name);
    return found == urls_.end() ? std::string() : found->second;
}

void MapDataConfigManager::InitMapData(const std::string& map_key, Loaded loaded) {
    if (!loaded) loaded = [](bool) {};
    const std::string url = FindUrl(map_key);
    if (url.empty()) {
        engine::LogError("没有地图数据 key == ", map_key);
        loaded(false);
        return;
    }
    DownloadRecord<MapDataConfigVO>(url, [this, map_key, loaded](std::shared_ptr<const MapDataConfigVO> map) {
        if (!map) {
            engine::LogError("没有地图数据 key == ", map_key);
            loaded(false);
            return;
        }
        LoadCamera(map_key,
                   std::make_shared<BattleMapData>(BattleMapData{*map, CustomMapPointsData(*map), nullptr}),
                   loaded);
    });
}

void MapDataConfigManager::LoadCamera(const std::string& map_key, const std::shared_ptr<BattleMapData>& map,
                                      Loaded loaded) {
    const auto finish = [this, map_key, map, loaded](std::shared_ptr<const MapCameraConfigVO> camera) {
        if (!camera) engine::LogError(map_key, "的 摄影机数据没有导出");
        // The camera is set before the map enters maps_, because from then on others read it
        // without a lock.
        map->camera = std::move(camera);
        {
            // Released before `loaded` runs: that may call GetMap, and one thread can't take this
            // mutex twice.
            const std::lock_guard lock(mutex_);
            maps_[map_key] = map;
        }
        loaded(true);
    };
    const std::string url = FindUrl("camera" + map_key);
    if (url.empty()) {
        finish(nullptr);
    } else {
        DownloadRecord<MapCameraConfigVO>(url, finish);
    }
}

std::shared_ptr<const BattleMapData> MapDataConfigManager::GetMap(std::string_view map_key) const {
    const std::lock_guard lock(mutex_);
    const auto found = maps_.find(map_key);
    return found == maps_.end() ? nullptr : found->second;
}

void MapDataConfigManager::Clear() {
    const std::lock_guard lock(mutex_);
    // urls_ stays, so the same maps can be loaded again.
    maps_.clear();
}

}  // namespace game

INSTANCE(game::MapDataConfigManager)
