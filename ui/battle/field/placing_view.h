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
    bool AsksForPad() const { return !pads_.empty(); }
    // `population` is the room that he takes besides what the player's heroes have already.
    void ShowHero(int32_t skin, engine::Vec3 place, int32_t population);
    void HideHero() { hero_ = -1; }
    // The player has dropped the hero on this pad: he is seen there until the battle has placed or refused
    // him.
    void AwaitHero(int32_t skin, int32_t pad);
    bool IsAwaiting() const { return awaited_.seconds > 0; }
    bool IsHeroShown() const { return hero_ != -1; }
    // An icon above the head of somebody who has something already, in place of his stars.
    struct Badge {
        engine::Vec3 place;  // of his marker
        std::string icon;
        engine::Color color = engine::look::gold;
        std::string name = {};  // above the icon
        float shift = 0;        // to the right, in its own widths
    };
    void ShowBadges(std::vector<Badge> badges) { badges_ = std::move(badges); }
    bool HasBadges() const { return !badges_.empty(); }
    // Of the design, with names if they have any.
    float BadgeHeight() const;

    void Enter(const StageStart&, engine::SceneObject&) override { awaited_ = {}; }
    void Draw(const StageFrame& frame) override;
    // Also called when the player lets go.
    void Clear() override;

  private:
    struct Awaited {
        int figure = 0;
        int32_t pad = -1;
        engine::Vec3 place;
        float seconds = 0;  // until he is given up, once the battle has answered
    };

    void DrawAwaited(const StageFrame& frame);
    void DrawFigure(int figure, engine::Vec3 place) const;
    void DrawNotes(const StageFrame& frame, engine::Vec3 head) const;

    std::vector<engine::Vec3> pads_;
    std::vector<Badge> badges_;
    int32_t hero_ = -1;  // a skin
    int32_t population_ = 0;
    int figure_ = 0;
    engine::Vec3 place_;
    Awaited awaited_;
    float seconds_ = 0;
    const std::unique_ptr<engine::Mesh> square_ = engine::MeshBuilder().Square().Build();
    engine::Material circle_{"Marker"};
    engine::PropertySet properties_;
};
using GveHeroFormationSmallItem = PlacingView::Badge;

}  // namespace game
