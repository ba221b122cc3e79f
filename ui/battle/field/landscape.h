#pragma once

#include <memory>
#include <vector>

#include "engine/render/world/draw_queue.h"
#include "engine/scene/component.h"

namespace game {

// What the ground of a battle looks like: made from the ways, pads and gates of its BattleField, with trees
// and rocks where nothing else is, and nothing that hides a unit.
class Landscape final : public engine::Component {
  public:
    Landscape();
    ~Landscape() override;

    void OnLateStep() override;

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

    std::unique_ptr<engine::Mesh> mesh_;
    std::unique_ptr<engine::Mesh> square_;
    engine::Material solid_{"Faceted"};
    engine::Material shadow_{"Shadow"};
    std::vector<Glow> glows_;
    std::vector<Spot> shades_;
};

}  // namespace game
