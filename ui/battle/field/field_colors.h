#pragma once

#include <string_view>

#include "engine/math/vector.h"

namespace engine {
class Scene;
}

namespace game {

// Colours that make another season or place of the same field.
struct FieldColors {
    std::string_view name;
    engine::Color dark, middle, light;  // what is green on a meadow
    engine::Color way, edge;

    static const FieldColors& Meadow();
    // An unknown name is the meadow.
    static const FieldColors& Of(std::string_view name);
    // The colours of this battle: those of the latest scene "field/NAME" that lies over it.
    static const FieldColors& Current();

    // The colour here of something that has this green on the meadow.
    engine::Color Mixed(const engine::Color& green) const;
};

// The scenes "field/snow" and so on, which levels name in their sub_scene for each skin of their map.
void BuildFieldColors(engine::Scene& scene);
// In the active scene, for as long as that is there.
void MakeSeason(const FieldColors& colors);

}  // namespace game
