#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "engine/math/vector.h"

namespace game {

// Where everything stands on a field. Metres: a figure is about two of them high.
struct FieldPlan {
    static constexpr float way_width = 1.9f;
    static constexpr float pad_size = 1.15f;                      // its radius
    static constexpr engine::Vec3 castle_crystal = {0, 1.4f, 0};  // above its place

    struct Pad {
        int32_t index = 0;
        bool is_blue_team = true;
        engine::Vec3 place;
    };
    struct Gate {
        engine::Vec3 place;
        engine::Vec3 forward;  // into the field
    };
    // A way along which enemies walk.
    struct Way {
        std::vector<engine::Vec3> corners;
        bool is_ring = false;

        bool EndsWhereItBegins() const;
    };

    // A place where no plants grow, as another screen builds something there.
    struct Clearing {
        engine::Vec3 place;
        float radius = 0;
    };

    // A part of the field in another season, which fades towards its rim.
    struct Season {
        std::string_view colors;  // FieldColors::Of
        engine::Vec3 place;
        float radius = 0;
    };

    bool is_blue_team = true;  // the side of the player; pads of the other side are red
    std::vector<Pad> pads;
    std::vector<Gate> gates;
    std::vector<Way> ways;
    std::vector<Gate> castles;
    // Of a free field: where besiegers come from, seen from its middle, and how far from it they stop.
    std::vector<engine::Vec3> fronts;
    float front_distance = 0;
    float half_front = 8;
    std::vector<Clearing> clearings;
    std::vector<Season> seasons;

    // A way that comes from far away and winds up to a castle, or to a gate, with so many pads on it.
    enum class End { Castle, Gate };
    static FieldPlan Winding(int pads, End end = End::Castle);

    // Rounds corners, so that nobody turns on the spot. Where another way joins, the corner stays.
    void RoundCorners();
    static float DistanceTo(const Way& way, engine::Vec3 place);
    // How far the middle of the nearest way is; infinite without one.
    float DistanceToWays(engine::Vec3 place) const;
};

}  // namespace game
