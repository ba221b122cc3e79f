#include "ui/battle/field/path_instance.h"

#include "ui/battle/to_fixed.h"

namespace game {

using engine::Fixed;
using engine::FixedVec3;
using engine::Vec3;

namespace {

template <class To, class From>
std::vector<To> AllToFixed(const std::vector<From>& numbers) {
    std::vector<To> converted;
    for (const From& number : numbers) converted.push_back(ToFixed(number));
    return converted;
}

}  // namespace

void PathInstance::AddPos(std::span<const Vec3> points) {
    ControlPoints.insert(ControlPoints.end(), points.begin(), points.end());
    constexpr int samples_a_point = 25;
    SetTimeToLengthTables(static_cast<int>(ControlPoints.size()) * samples_a_point);
}

void PathInstance::SetTimeToLengthTables(int subdivisions) {
    Vec3 last = GetPositionByTime(0);
    for (int i = 1; i <= subdivisions; ++i) {
        const float time = static_cast<float>(i) / static_cast<float>(subdivisions);
        const Vec3 point = GetPositionByTime(time);
        length += Distance(point, last);
        last = point;
        timesTable.push_back(time);
        lengthsTable.push_back(length);
    }
}

std::vector<Vec3> PathInstance::GetVertices(int divisions) const {
    std::vector<Vec3> points;
    for (int i = 0; i < divisions; ++i) {
        points.push_back(GetPositionByTime(static_cast<float>(i) / static_cast<float>(divisions)));
    }
    return points;
}

PathsConfig PathInstance::ConvertTOEcs() const {
    PathsConfig config;
    config.ControlPoints = AllToFixed<FixedVec3>(ControlPoints);
    config.timesTable = AllToFixed<Fixed>(timesTable);
    config.lengthsTable = AllToFixed<Fixed>(lengthsTable);
    config.length = ToFixed(length);
    return config;
}

const PathInstance* PathsManager::GetPath(std::string_view key) const {
    const auto found = paths_.find(key);
    return found == paths_.end() ? nullptr : &found->second;
}

float PathsManager::GetPathLength(std::string_view key) const {
    const PathInstance* path = GetPath(key);
    return path ? path->GetLength() : 0;
}

Vec3 PathsManager::GetPoint(std::string_view key, float dist) const {
    const PathInstance* path = GetPath(key);
    return path ? path->GetPosition(dist) : Vec3();
}

}  // namespace game

INSTANCE(game::PathsManager)
