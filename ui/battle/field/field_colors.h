#pragma once

#include <string_view>

#include "engine/math/vector.h"

namespace engine {
class Scene;
}

namespace game {

// The same field at another time and place.
struct FieldColors {
    std::string_view name;
    engine::Color dark, middle, light;  // what is green on a meadow
    engine::Color way, edge;

    static const FieldColors& Meadow();
    // Others than the rows are a meadow.
    static const FieldColors& Of(std::string_view name);
    // Of the battle: that of the latest scene "field/NAME" that lies over it.
    static const FieldColors& Current();

    // What a green of the meadow becomes.
    engine::Color Mixed(const engine::Color& green) const;
};

// The scenes "field/snow" and so on, which levels name in their sub_scene for each skin of their map.
void BuildFieldColors(engine::Scene& scene);
// In the active scene, for as long as that is there.
void MakeSeason(const FieldColors& colors);

}  // namespace game
