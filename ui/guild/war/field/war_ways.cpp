#include "ui/guild/war/field/war_ways.h"

#include <algorithm>
#include <array>

#include "config/managers/lobby/alliance_war_map_config_manager.h"
#include "config/managers/lobby/guild_config_manager.h"

namespace game {

using engine::Vec3;

namespace {

// A path has a point for each centimetre; closer corners than these can't be seen.
constexpr float between_corners = 2;

Vec3 ToWorld(const engine::FixedVec3& point) {
    return {point.x.ToFloat(), point.y.ToFloat(), point.z.ToFloat()};
}

}  // namespace

void WarWays::Load() {
    *this = {};
    for (const auto& [id, city] : GuildConfigManager::Instance().GetCityVOAll()) {
        for (const int32_t next : city.connected_city) Add(id, next);
    }
}

void WarWays::Add(int32_t from_id, int32_t to_id) {
    const std::array cities = {from_id, to_id};
    const std::vector<engine::FixedVec3> path = AllianceWarMapConfigManager::Instance().GetCityPaths(cities);
    if (path.size() < 2) return;
    Leg leg{.from_id = from_id, .to_id = to_id, .corners = {ToWorld(path.front())}, .reached = {0}};
    for (const engine::FixedVec3& point : path) {
        const Vec3 corner = ToWorld(point);
        const float step = Distance(leg.corners.back(), corner);
        if (step < between_corners && &point != &path.back()) continue;
        leg.corners.push_back(corner);
        leg.reached.push_back(leg.reached.back() + step);
    }
    cities_.try_emplace(from_id, leg.corners.front());
    by_cities_[{from_id, to_id}] = static_cast<int>(legs_.size());
    legs_.push_back(std::move(leg));
}

int WarWays::Find(int32_t from_id, int32_t to_id) const {
    const auto found = by_cities_.find({from_id, to_id});
    return found == by_cities_.end() ? -1 : found->second;
}

WarWays::Spot WarWays::At(int leg, float way) const {
    const Leg& on = legs_[static_cast<size_t>(leg)];
    const auto place = [&](float at) {
        const auto next = std::upper_bound(on.reached.begin() + 1, on.reached.end() - 1, at);
        const auto corner = static_cast<size_t>(next - on.reached.begin());
        const float begin = on.reached[corner - 1], length = on.reached[corner] - begin;
        const float part = length > 0 ? std::clamp((at - begin) / length, 0.0f, 1.0f) : 0;
        return Lerp(on.corners[corner - 1], on.corners[corner], part);
    };
    constexpr float look_ahead = 0.8f;  // nobody turns on the spot
    constexpr float to_the_right = 0.56f;
    const Vec3 forward = Normalized(place(way + look_ahead) - place(way - look_ahead));
    return {place(way) + Vec3(forward.z, 0, -forward.x) * to_the_right, forward};
}

}  // namespace game
