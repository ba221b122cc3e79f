#pragma once

#include <memory>
#include <vector>

#include "engine/render/world/draw_queue.h"
#include "engine/scene/component.h"
#include "ui/battle/stage_part.h"

namespace game {

// What the ground of a battle looks like: made from the ways, pads and gates of its BattleField, with trees
// and rocks where nothing else is, and nothing that hides a unit.
class Landscape final : public engine::Component {
  public:
    Landscape();

    void Draw(const StageFrame& frame);

  private:
    struct Glow {
        engine::Vec3 place;
        float size;
        engine::Color color;
    };
    struct Spot {  // of shade
        engine::Vec3 place;
        float size;
    };
    class Builder;

    std::vector<std::unique_ptr<engine::Mesh>> meshes_;
    const std::unique_ptr<engine::Mesh> square_ = engine::MeshBuilder().Square().Build();
    engine::Material solid_{"Faceted"};
    engine::Material shadow_{"Shadow"};
    std::vector<Glow> glows_;
    std::vector<Spot> shades_;
    float seconds_ = 0;
};

}  // namespace game
