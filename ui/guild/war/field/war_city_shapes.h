#pragma once

#include <cstdint>
#include <memory>

#include "engine/render/world/mesh.h"

namespace game {

// The meshes of a city of the guild war. It stands around the origin, with its gate towards the camera.
struct WarCityShape {
    std::unique_ptr<engine::Mesh> walls;
    std::unique_ptr<engine::Mesh> roofs;  // and flags: they take the colour of whose city it is
    float radius = 0;
    float height = 0;

    // `type` is a GuildWarCityType; unknown ones are small cities.
    static WarCityShape Of(int32_t type, bool is_ruined);
};

}  // namespace game
