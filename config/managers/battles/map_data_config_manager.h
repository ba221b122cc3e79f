#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "base/ordered_map.h"
#include "base/singleton.h"
#include "config/records/downloads.h"
#include "config/records/maps.h"
#include "engine/math/fixed_vector.h"

namespace game {

// All paths of a map in one list, for those who know them by number. It starts with a header for each path: x
// is the place of its first point, y how many there are, z the number of paths.
struct CustomMapPointsData {
    std::vector<engine::FixedVec3> path_array;
    tolvi::OrderedMap<std::string, int32_t> path_array_query;  // headers by name

    explicit CustomMapPointsData(const MapDataConfigVO& map);
};

struct BattleMapData {
    MapDataConfigVO map;
    CustomMapPointsData points;
    std::shared_ptr<const MapCameraConfigVO> camera;  // null: there is none
};

// The maps of battles. They are loaded when a battle on them is about to start; whoever got one may keep it.
class MapDataConfigManager : public tolvi::Singleton<MapDataConfigManager> {
  public:
    using Loaded = std::function<void(bool success)>;

    // Where the files of all maps are.
    void LoadDataFromURL(const std::vector<FileVO>& files);
    bool Knows(std::string_view map_key) const { return !FindUrl(map_key).empty(); }
    // Loads a map and its camera. `loaded` is called on another thread: false when there is no such map, or
    // it is broken. A map without a camera is good.
    void InitMapData(const std::string& map_key, Loaded loaded = {});
    // Null when it is not loaded.
    std::shared_ptr<const BattleMapData> GetMap(std::string_view map_key) const;
    // Drops all maps, when a battle is over.
    void Clear();

  private:
    void LoadCamera(const std::string& map_key, const std::shared_ptr<BattleMapData>& map, Loaded loaded);
    std::string FindUrl(std::string_view name) const;

    mutable std::mutex mutex_;
    std::map<std::string, std::string, std::less<>> urls_;  // by file name without extension
    std::map<std::string, std::shared_ptr<const BattleMapData>, std::less<>> maps_;
};

}  // namespace game
