#include "battle/loop/battle_start.h"

#include <utility>

namespace game {

// The table of the paths has their headers first.
BattleMap::BattleMap(const MapDataConfigVO& file) {
    if (file.di_tai) pads = file.di_tai->diTaiConfigVOs;
    if (file.level_door) door_group = file.level_door->door_group;

    const auto count = static_cast<int32_t>(file.paths.Count());
    std::vector<engine::FixedVec3> table;
    tolvi::OrderedMap<std::string, int32_t> keys;
    int32_t first = count;
    for (const auto& [name, path] : file.paths) {
        const auto length = static_cast<int32_t>(path.points.size());
        keys[name] = static_cast<int32_t>(table.size());
        table.push_back({first, length, count});
        first += length;
    }
    for (const auto& [name, path] : file.paths)
        table.insert(table.end(), path.points.begin(), path.points.end());
    paths = MapPaths(std::move(table), std::move(keys));
}

}  // namespace game
