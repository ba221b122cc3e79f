#pragma once

#include <cstdint>
#include <memory>

#include "engine/render/world/mesh.h"

namespace game {

// What a city of the guild war looks like. It stands around the origin, its gate before the eye.
struct WarCityShape {
    std::unique_ptr<engine::Mesh> walls;
    std::unique_ptr<engine::Mesh> roofs;  // and flags: they take the colour of whose city it is
    float radius = 0;
    float height = 0;

    // By a GuildWarCityType; unknown ones are small.
    static WarCityShape Of(int32_t type, bool is_ruined);
};

}  // namespace game
