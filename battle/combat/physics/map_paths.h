#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "base/ordered_map.h"
#include "engine/math/fixed_vector.h"

namespace game {

// The ways along which enemies walk: points, a hundredth of a map unit apart. A path goes by the place of its
// header in the table; -1 is none.
class MapPaths {
  public:
    MapPaths() = default;
    // A table starts with a header for each path: x is the place of its first point, y how many there are, z
    // the number of paths. A path that leads out of the table has no points.
    MapPaths(std::vector<engine::FixedVec3> table, tolvi::OrderedMap<std::string, int32_t> keys);

    // -1 for "empty" and for unknown names.
    int32_t GetCustomPathKey(std::string_view name) const;

    // For placing something on a path. Past its end it stays on the last point; before its start, on the
    // first.
    engine::Fixed GetPathLength(int32_t path) const;
    engine::FixedVec3 GetPathPoints(int32_t path, engine::Fixed dist) const;
    // For walking. This length differs from the other one in its last bits.
    engine::Fixed GetWalkLength(int32_t path) const;

    // Whether somebody who has walked so far is past the end of the first path.
    bool IsDistInLoop(int32_t once_path, engine::Fixed dist) const;
    // Where somebody is who has walked so far. A loop starts again after the length of the first path, not
    // its own.
    engine::FixedVec3 GetMapPathPoint(int32_t once_path, int32_t loop_path, bool is_loop_move,
                                      engine::Fixed dist) const;

  private:
    struct Path {
        int32_t first = 0;
        int32_t count = 0;
    };
    Path Find(int32_t path) const;

    std::vector<engine::FixedVec3> table_;
    std::vector<Path> paths_;
    tolvi::OrderedMap<std::string, int32_t> keys_;
};

}  // namespace game
