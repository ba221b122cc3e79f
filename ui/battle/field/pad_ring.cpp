#include "ui/battle/field/pad_ring.h"

namespace game {

using engine::Color;
using engine::DrawQueue;
using engine::Vec3;

void PadRing::Draw(DrawQueue& world, Vec3 pad, const Color& color) {
    DrawDisc(world, pad + Vec3(0, 0.2f, 0), 1.02f, color);
    DrawDisc(world, pad + Vec3(0, 0.215f, 0), 0.85f, engine::Hex(0xd9d5c8));
}

void PadRing::DrawOuter(DrawQueue& world, Vec3 pad, const Color& color) {
    DrawDisc(world, pad + Vec3(0, 0.19f, 0), 1.16f, color);
}

void PadRing::DrawDisc(DrawQueue& world, Vec3 middle, float radius, const Color& color) {
    static const engine::PropertyId tint = engine::PropertyIdOf("_Color");
    engine::PropertySet properties;
    properties.Set(tint, color);
    world.Draw(*disc_, stone_, engine::Matrix::Placement(middle, {}, {radius, 1, radius}), properties);
}

}  // namespace game
