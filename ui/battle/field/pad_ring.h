#pragma once

#include <memory>

#include "engine/render/world/draw_queue.h"

namespace game {

// A ring on a pad, around who stands there. Its colour tells his quality, or something else about him.
class PadRing {
  public:
    void Draw(engine::DrawQueue& world, engine::Vec3 pad, const engine::Color& color);
    // Draws a second ring around the first.
    void DrawOuter(engine::DrawQueue& world, engine::Vec3 pad, const engine::Color& color);

  private:
    void DrawDisc(engine::DrawQueue& world, engine::Vec3 middle, float radius, const engine::Color& color);

    const std::unique_ptr<engine::Mesh> disc_ =
        engine::MeshBuilder(engine::MeshBuilder::Corners::Shared).Cylinder({}, 0.01f, 1, 1, 28).Build();
    engine::Material stone_{"Faceted"};
};

}  // namespace game
