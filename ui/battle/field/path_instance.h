#pragma once

#include <algorithm>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/singleton.h"
#include "engine/math/fixed_vector.h"
#include "engine/math/vector.h"

namespace game {

// A curve that passes through its points, and tables that tell how far along it one is: so that one can move
// on it at an even speed. For the view it counts in floats, for what both sides of a battle share in fixed
// numbers.
template <class Number, class Point>
struct PathCurve {
    std::vector<Point> ControlPoints;
    std::vector<Number> timesTable;    // 0 to 1, of each sample
    std::vector<Number> lengthsTable;  // from the start to each sample
    Number length = 0;

    // At an end of the curve, the last point stands in for the missing neighbour.
    Point GetPositionByTime(Number time) const {
        if (ControlPoints.size() < 2) return ControlPoints.empty() ? Point() : ControlPoints[0];
        const int spans = static_cast<int>(ControlPoints.size()) - 1;
        const Number at = time * Number(spans);
        const int span = static_cast<int>(Whole(at));
        const auto point = [&](int i) { return ControlPoints[static_cast<size_t>(std::clamp(i, 0, spans))]; };
        const Point a = point(span - 1), b = point(span), c = point(span + 1), d = point(span + 2);
        const Number u = at - Number(span);
        const Number two = 2, three = 3, four = 4, five = 5;
        return (b * two + (c - a) * u + (a * two - b * five + c * four - d) * (u * u) +
                (b * three - a - c * three + d) * (u * u * u)) /
               two;
    }
    // The time at which this part of the length has been covered.
    Number ConvertToConstantPathPerc(Number part) const {
        if (lengthsTable.empty()) return 0;
        if (part > Number(0) && part < Number(1)) {
            const Number target = length * part;
            const auto after = std::upper_bound(lengthsTable.begin(), lengthsTable.end(), target);
            if (after == lengthsTable.end()) return 1;
            const auto i = static_cast<size_t>(after - lengthsTable.begin());
            const Number from = i == 0 ? Number(0) : lengthsTable[i - 1];
            const Number time = i == 0 ? Number(0) : timesTable[i - 1];
            part = time + (target - from) / (lengthsTable[i] - from) * (timesTable[i] - time);
        }
        return std::clamp(part, Number(0), Number(1));
    }
    Point GetPosition(Number dist) const {
        return GetPositionByTime(length == Number(0) ? Number(0) : ConvertToConstantPathPerc(dist / length));
    }

  private:
    static int64_t Whole(float number) { return static_cast<int64_t>(number); }
    static int64_t Whole(engine::Fixed number) { return number.ToLong(); }
};

using PathsConfig = PathCurve<engine::Fixed, engine::FixedVec3>;

struct PathInstance : PathCurve<float, engine::Vec3> {
    // Gives the curve all of its points. Call it once.
    void AddPos(std::span<const engine::Vec3> points);
    void SetTimeToLengthTables(int subdivisions);

    float GetLength() const { return length; }
    // Points to draw the curve with, without the last one.
    std::vector<engine::Vec3> GetVertices(int divisions) const;
    PathsConfig ConvertTOEcs() const;
};

// Curves by name, for scenes that have some of their own.
class PathsManager : public tolvi::Singleton<PathsManager> {
  public:
    void Add(std::string_view key, PathInstance path) { paths_[std::string(key)] = std::move(path); }
    // Null for an unknown name.
    const PathInstance* GetPath(std::string_view key) const;
    float GetPathLength(std::string_view key) const;
    engine::Vec3 GetPoint(std::string_view key, float dist) const;

    // The nearest place where somebody can stand. No scene has ground with obstacles, so that is the place
    // itself.
    static engine::Vec3 SamplePosition(engine::Vec3 source) { return source; }
    static std::vector<engine::Vec3> FindPaths(engine::Vec3 start, engine::Vec3 end) { return {start, end}; }

  private:
    std::map<std::string, PathInstance, std::less<>> paths_;
};

}  // namespace game
