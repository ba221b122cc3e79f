#pragma once

#include <memory>

#include "engine/render/world/draw_queue.h"

namespace game {

// On a pad, around who stands there: in the colour of his quality, or of what he means.
class PadRing {
  public:
    void Draw(engine::DrawQueue& world, engine::Vec3 pad, const engine::Color& color);
    // A second one around it.
    void DrawOuter(engine::DrawQueue& world, engine::Vec3 pad, const engine::Color& color);

  private:
    void DrawDisc(engine::DrawQueue& world, engine::Vec3 middle, float radius, const engine::Color& color);

    const std::unique_ptr<engine::Mesh> disc_ =
        engine::MeshBuilder(engine::MeshBuilder::Corners::Shared).Cylinder({}, 0.01f, 1, 1, 28).Build();
    engine::Material stone_{"Faceted"};
};

}  // namespace game
