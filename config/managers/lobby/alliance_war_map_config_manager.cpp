/*
 * Fetches the file with the ways between cities, reads it later on request, and answers positions
 * and routes from it. LoadBytesDataFromURL only remembers the url of a file that has arrived;
 * InitMapData reads the record behind that url and publishes it, while Load publishes one from a
 * buffer at hand. Downloads report on another thread, so the url and the paths are passed on
 * through Published holders.
 */
#include "config/managers/lobby/alliance_war_map_config_manager.h"

#include <algorithm>

#include "config/managers/battles/path_points.h"
#include "config/managers/lobby/download_record.h"
#include "engine/core/text.h"

namespace game {

void AllianceWarMapConfigManager::LoadBytesDataFromURL(const std::string& url,
                                                       InitFinishCallBack init_finish_callback) {
    const auto fetched = [this, init_finish_callback](const std::string& url,
                                                      const tolvi::DownloadedData& file) {
        // A failed fetch leaves the earlier url in place, and the bytes aren't kept: InitMapData
        // asks for them again by url.
        if (file) download_url_.Set(url);
        if (init_finish_callback) init_finish_callback(file != nullptr, url);
    };
    tolvi::DownLoadManager::Instance().DownloadFiles(url, tolvi::DownLoadManager::Cache::Use, fetched,
                                                     tolvi::DownLoadManager::CallBackOn::OtherThread);
}

void AllianceWarMapConfigManager::InitMapData() {
    const std::string url = *download_url_.Get();
    if (url.empty()) return;
    DownloadRecord<AllianceWarMapDataConfigVO>(url, [this](Paths paths) {
        // A failed read keeps the paths that were there; only Clear empties them.
        if (paths) paths_.Set(std::move(paths));
    });
}

void AllianceWarMapConfigManager::Load(tolvi::ByteBuf& file) {
    auto paths = std::make_shared<AllianceWarMapDataConfigVO>();
    paths->read(file);
    // Published only once it is filled, so that no reader meets a half-read record.
    paths_.Set(std::move(paths));
}

const PathPointConfig* AllianceWarMapConfigManager::GetCityPath(const Paths& paths, int32_t from_id,
                                                                int32_t to_id) {
    if (!paths) return nullptr;
    // Each way has one key for both directions: 7 to 3 and 3 to 7 both look for "3_7". The result
    // points into the record, so the caller must hold on to paths while using it.
    return paths->paths.Find(engine::Concat(std::min(from_id, to_id), "_", std::max(from_id, to_id)));
}

std::optional<engine::FixedVec3> AllianceWarMapConfigManager::GetCityPos(int32_t from_id, int32_t to_id,
                                                                         float percent) const {
    // This copy keeps the record alive while path points into it, even if Clear or a new read
    // replaces it meanwhile.
    const Paths paths = *paths_.Get();
    const PathPointConfig* path = GetCityPath(paths, from_id, to_id);
    if (!path) return {};
    // From 7 to 3, a quarter of the way is 0.75 along the stored points.
    const float way = std::clamp(to_id < from_id ? 1 - percent : percent, 0.0f, 1.0f);
    // The raw value has 32 fractional bits: 0.75 becomes 3221225472, and 1 needs the 64-bit
    // integer.
    return GetPositionByPercent(*path, engine::Fixed::FromRaw(static_cast<int64_t>(way * 0x1p32f)));
}

std::vector<engine::FixedVec3> AllianceWarMapConfigManager::GetCityPaths(std::span<const int32_t> ids) const {
    const Paths paths = *paths_.Get();
    std::vector<engine::FixedVec3> route;
    // Legs are pairs of neighbours, so fewer than two ids give an empty route.
    for (size_t i = 1; i < ids.size(); ++i) {
        const PathPointConfig* path = GetCityPath(paths, ids[i - 1], ids[i]);
        if (!path) continue;
        if (ids[i] < ids[i - 1]) {
            route.insert(route.end(), path->points.rbegin(), path->points.rend());
        } else {
            route.insert(route.end(), path->points.begin(), path->points.end());
        }
    }
    return route;
}

}  // namespace game

INSTANCE(game::AllianceWarMapConfigManager)
