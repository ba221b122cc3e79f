#pragma once

#include <memory>
#include <vector>

#include "engine/render/world/draw_queue.h"
#include "engine/scene/component.h"
#include "ui/battle/field/field_colors.h"
#include "ui/battle/field/field_plan.h"
#include "ui/battle/stage_part.h"

namespace game {

// What the ground of a battle looks like: made from the ways, pads and gates of its plan, with trees
// and rocks where nothing else is, and nothing that hides a unit. It's made when it's first seen, since much
// else comes in the frame in which a battle begins.
class Landscape final : public engine::Component {
  public:
    explicit Landscape(FieldPlan plan, const FieldColors& colors = FieldColors::Meadow());

    const FieldPlan& Plan() const { return plan_; }
    void SetColors(const FieldColors& colors);
    // Leaves out grass and flowers, but adds mountains: for an eye that is far away. Call it before the land
    // is made.
    void ShowFromAfar() { is_far_away_ = true; }

    // Makes the land now, which takes as long as a frame. Call it when there is time before the land is seen.
    void MakeOnce();
    bool IsMade() const { return is_made_; }
    void Draw(const StageFrame& frame);
    // The castle at this place has lost its crystal: it becomes a ruin.
    void RemoveCrystal(engine::Vec3 castle);
    // Which part of the own crystals is left to be seen.
    void SetCrystalSize(float part) { crystal_size_ = part; }

  private:
    struct Glow {
        engine::Vec3 place;
        float size;
        engine::Color color;
    };
    struct Crystal {
        engine::Vec3 place;
        bool is_own;  // the other side's crystals are red
    };
    struct Castle {
        engine::Vec3 place;
        std::unique_ptr<engine::Mesh> mesh, ruin;
        bool has_fallen = false;
    };
    class Builder;

    void AddShade(engine::Vec3 place, float size);
    void BreakCastle(engine::Vec3 castle);

    const FieldPlan plan_;
    const FieldColors* colors_;
    std::vector<engine::Vec3> fallen_;  // castles without their crystals
    std::vector<std::unique_ptr<engine::Mesh>> meshes_;
    const std::unique_ptr<engine::Mesh> square_ = engine::MeshBuilder().Square().Build();
    const std::unique_ptr<engine::Mesh> crystal_, others_crystal_;
    engine::Material solid_{"Faceted"};
    engine::Material shadow_{"Shadow"};
    std::vector<Glow> glows_;
    std::vector<Crystal> crystals_;
    float crystal_size_ = 1;
    std::vector<Castle> castles_;
    std::vector<engine::DrawQueue::Instance> shades_;
    const engine::DrawQueue::Instance whole_ = engine::DrawQueue::InstanceOf(solid_, engine::Matrix());
    float seconds_ = 0;
    bool is_far_away_ = false;
    bool is_made_ = false;
};

}  // namespace game
