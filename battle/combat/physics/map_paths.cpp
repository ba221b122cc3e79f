/*
 * Cuts one flat table of points into paths and tells where a walker is after a given distance. The
 * constructor checks the headers once; later lookups go through Find, which answers unknown
 * numbers with an empty path.
 */
#include "battle/combat/physics/map_paths.h"

#include <algorithm>
#include <utility>

namespace game {

using engine::Fixed;
using engine::FixedVec3;

MapPaths::MapPaths(std::vector<FixedVec3> table, tolvi::OrderedMap<std::string, int32_t> keys)
    : table_(std::move(table)), keys_(std::move(keys)) {
    const int64_t size = static_cast<int64_t>(table_.size());
    const int64_t headers = table_.empty() ? 0 : std::min<int64_t>(table_[0].z.ToInt(), size);
    for (int64_t header = 0; header < headers; ++header) {
        const int64_t first = table_[header].x.ToInt();
        const int64_t count = table_[header].y.ToInt();
        const bool fits = first >= 0 && count > 0 && first + count <= size;
        // A header that does not fit still gets an entry, so the paths after it keep their
        // numbers.
        paths_.push_back(fits ? Path{static_cast<int32_t>(first), static_cast<int32_t>(count)} : Path());
    }
}

int32_t MapPaths::GetCustomPathKey(std::string_view name) const {
    const int32_t* path = name == "empty" ? nullptr : keys_.Find(name);
    return path ? *path : -1;
}

MapPaths::Path MapPaths::Find(int32_t path) const {
    return path < 0 || path >= static_cast<int32_t>(paths_.size()) ? Path() : paths_[path];
}

Fixed MapPaths::GetPathLength(int32_t path) const {
    return Fixed(Find(path).count) / 100;
}

Fixed MapPaths::GetWalkLength(int32_t path) const {
    return Fixed(Find(path).count) * Fixed::Of("0.01");
}

FixedVec3 MapPaths::GetPathPoints(int32_t path, Fixed dist) const {
    const Path found = Find(path);
    if (found.count == 0) return {};
    // A distance of 0.25 is point 25, or point 19 on a path of 20 points.
    return table_[found.first + std::clamp((dist * 100).ToInt(), 0, found.count - 1)];
}

bool MapPaths::IsDistInLoop(int32_t once_path, Fixed dist) const {
    const int32_t count = Find(once_path).count;
    // With 300 points, 3.00 is not yet past the end, but 3.01 is.
    return count > 0 && (dist * 100).ToInt() > count;
}

FixedVec3 MapPaths::GetMapPathPoint(int32_t once_path, int32_t loop_path, bool is_loop_move,
                                    Fixed dist) const {
    if (!is_loop_move) return GetPathPoints(once_path, dist);
    const Fixed length = GetPathLength(once_path);
    // After a first path of length 3, a distance of 7.5 gives (7.5 - 3) % 3 = 1.5 on the loop. The
    // check avoids a remainder by zero.
    return GetPathPoints(loop_path, length == 0 ? Fixed() : (dist - length) % length);
}

}  // namespace game
