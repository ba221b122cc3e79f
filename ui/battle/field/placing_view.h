#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <utility>
#include <vector>

#include "base/singleton.h"
#include "engine/render/world/material.h"
#include "engine/render/world/mesh.h"
#include "engine/ui/look.h"
#include "ui/battle/stage_part.h"

namespace game {

// What the field shows while the player drags a hero over it: the pads where he may stand, and himself where
// he would. The same of a formation, which lies on several pads.
class PlacingView final : public StagePart, public tolvi::WorldSingleton<PlacingView> {
  public:
    void LightPads(std::vector<engine::Vec3> places) { pads_ = std::move(places); }
    // With the room that he takes besides what the player's heroes have already.
    void ShowHero(int32_t skin, engine::Vec3 place, int32_t population);
    void HideHero() { hero_ = -1; }
    bool IsHeroShown() const { return hero_ != -1; }
    // Above those who have something already: its icon.
    struct Badge {
        engine::Vec3 head;
        std::string icon;
        engine::Color color = engine::look::gold;
        float size = 30;  // of the design
        float shift = 0;  // to the right, in its own widths
    };
    void ShowBadges(std::vector<Badge> badges) { badges_ = std::move(badges); }

    void Draw(const StageFrame& frame) override;
    void Clear() override;

  private:
    void DrawNotes(const StageFrame& frame, engine::Vec3 head) const;

    std::vector<engine::Vec3> pads_;
    std::vector<Badge> badges_;
    int32_t hero_ = -1;  // a skin
    int32_t population_ = 0;
    int figure_ = 0;
    engine::Vec3 place_;
    float seconds_ = 0;
    const std::unique_ptr<engine::Mesh> square_ = engine::MeshBuilder().Square().Build();
    engine::Material circle_{"Marker"};
    engine::PropertySet properties_;
};
using GveHeroFormationSmallItem = PlacingView::Badge;

}  // namespace game
