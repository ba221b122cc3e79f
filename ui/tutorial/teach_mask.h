#pragma once

#include <optional>
#include <vector>

#include "engine/ui/graphic.h"
#include "engine/ui/touch_shape.h"
#include "ui/base/screen_target.h"

namespace game {

// Darkens the screen except for holes around targets, which follow them. Touches and drags only reach what is
// in a hole.
//
//     teach_mask->Hole(ScreenTarget("mainUI/start_button"));
//     teach_mask->Hole(ScreenTarget(pad_point), {.size = {96, 60}, .is_ellipse = true});
class TeachMask final : public engine::Graphic, public engine::TouchShape {
  public:
    // Sizes are in points.
    struct HoleLook {
        engine::Vec2 margin = {8, 8};  // around the target
        engine::Vec2 size = {};        // in place of the target's own; needed where that is a point
        engine::Vec2 offset = {};      // to the right and up
        bool is_ellipse = false;       // for a pad on a field
        bool lets_touches = true;      // else one only looks through it
        bool has_border = true;        // gold, with a glow
        float light = 1;               // how much of what is behind is seen: less for what comes second
        bool is_pulled = false;        // to some place: meanwhile all is brighter, and lets touches through
    };

    void Hole(ScreenTarget target, const HoleLook& look);
    void Hole(ScreenTarget target) { Hole(std::move(target), HoleLook()); }
    // From 0, invisible, to 1, black.
    void SetDarkness(float darkness);
    // Blocks touches in holes, too, so that the player can only look.
    void CatchAll(bool catches_all) { catches_all_ = catches_all; }
    // Removes all holes, and sets the usual darkness.
    void Clear();

    // Whether a target can be seen and touched through a hole.
    bool ShowsTarget();
    // Whether the player is dragging the target of a hole.
    bool IsPulled() const;
    // Whether this pixel belongs to a target that can be touched through a hole.
    bool IsTarget(engine::Vec2 point) const;
    // Whether a touch at this pixel reaches what lies behind the mask.
    bool LetsThrough(engine::Vec2 point) const;
    bool CatchesAt(engine::Vec2 point) const override { return !LetsThrough(point); }

    void OnLateStep() override;

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    static constexpr float usual_darkness = 0.78f;

    struct Cut {
        ScreenTarget target;
        HoleLook look;
        std::optional<engine::Rect> seen = {};  // pixels of the screen, without the margin
    };
    // Moves a hole to where its target is now. Returns whether it has moved.
    bool Follow(Cut& cut) const;
    // The hole's place on the sheet that is painted.
    engine::Rect PlaceOf(const Cut& cut) const;

    std::vector<Cut> holes_;
    float darkness_ = usual_darkness;
    bool catches_all_ = false;
};

}  // namespace game
