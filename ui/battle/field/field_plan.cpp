#include "ui/battle/field/field_plan.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <utility>

namespace game {

using engine::Vec3;

namespace {

// Rounds all corners for which `stays` is false; in a ring also the one where it begins.
template <class Stays>
std::vector<Vec3> WithRoundCorners(const FieldPlan::Way& way, const Stays& stays) {
    constexpr float radius = 1.7f;
    constexpr int steps = 6;
    const std::vector<Vec3>& corners = way.corners;
    const size_t last = corners.size() - 1;
    const bool is_closed = way.EndsWhereItBegins();
    std::vector<Vec3> line;
    if (!is_closed) line.push_back(corners.front());
    for (size_t i = is_closed ? 0 : 1; i < last; ++i) {
        const Vec3 corner = corners[i];
        if (stays(corner)) {
            line.push_back(corner);
            continue;
        }
        const auto towards = [&](Vec3 neighbour) {
            const float reach = std::min(radius, Distance(corner, neighbour) / 2);
            return corner + Normalized(neighbour - corner) * reach;
        };
        const Vec3 begin = towards(corners[i == 0 ? last - 1 : i - 1]);
        const Vec3 end = towards(corners[i + 1]);
        for (int step = 0; step <= steps; ++step) {
            const float part = static_cast<float>(step) / steps;
            line.push_back(Lerp(Lerp(begin, corner, part), Lerp(corner, end, part), part));
        }
    }
    line.push_back(is_closed ? line.front() : corners.back());
    return line;
}

}  // namespace

bool FieldPlan::Way::EndsWhereItBegins() const {
    return is_ring && corners.size() > 2 && Distance(corners.front(), corners.back()) < 0.5f;
}

// Pads lie by turns in the middle of a bend and in the middle of a row.
FieldPlan FieldPlan::Winding(int pads, End end) {
    constexpr float half_row = 5, between_rows = 4.7f, far_away = 24, behind_the_last = 4;
    const auto side_of = [&](int bend) { return bend % 2 ? 1.0f : -1.0f; };
    const auto row_at = [&](int bend) { return static_cast<float>(bend) * between_rows; };
    FieldPlan plan;
    Way way;
    way.corners.push_back({-far_away, 0, row_at(-1)});
    for (int bend = 0; bend * 2 < pads; ++bend) {
        way.corners.push_back({side_of(bend) * half_row, 0, row_at(bend - 1)});
        way.corners.push_back({side_of(bend) * half_row, 0, row_at(bend)});
    }
    for (int pad = 0; pad < pads; ++pad) {
        const int bend = pad / 2;
        plan.pads.push_back(
            {.index = pad,
             .place = pad % 2 ? Vec3(0, 0, row_at(bend))
                              : Vec3(side_of(bend) * half_row, 0, row_at(bend) - between_rows / 2)});
    }
    // The way ends beyond the last bend, or else at the other end of the last row.
    const Vec3 along = {side_of(pads / 2), 0, 0};
    const float beyond = pads % 2 ? behind_the_last : 0;
    const Vec3 last = Vec3(0, 0, way.corners.back().z) + along * (half_row + beyond);
    way.corners.push_back(last);
    plan.ways.push_back(std::move(way));
    if (end == End::Castle) {
        plan.castles.push_back({last + along * 1.9f, along});
    } else {
        plan.gates.push_back({last, along * -1});
    }
    plan.RoundCorners();
    return plan;
}

void FieldPlan::RoundCorners() {
    std::vector<Way> rounded = ways;
    for (size_t i = 0; i < ways.size(); ++i) {
        rounded[i].corners = WithRoundCorners(ways[i], [&](Vec3 corner) {
            const auto joins = [&](const Way& other) {
                return &other != &ways[i] && DistanceTo(other, corner) < way_width / 2;
            };
            return std::any_of(ways.begin(), ways.end(), joins);
        });
    }
    ways = std::move(rounded);
}

float FieldPlan::DistanceTo(const Way& way, Vec3 place) {
    float nearest = std::numeric_limits<float>::infinity();
    for (size_t i = 1; i < way.corners.size(); ++i) {
        const Vec3 from = way.corners[i - 1];
        const Vec3 line = way.corners[i] - from;
        const float part = std::clamp(Dot(place - from, line) / std::max(Dot(line, line), 1e-6f), 0.0f, 1.0f);
        const Vec3 apart = place - (from + line * part);
        nearest = std::min(nearest, Dot(apart, apart));
    }
    return std::sqrt(nearest);
}

float FieldPlan::DistanceToWays(Vec3 place) const {
    float nearest = std::numeric_limits<float>::infinity();
    for (const Way& way : ways) nearest = std::min(nearest, DistanceTo(way, place));
    return nearest;
}

}  // namespace game
