#pragma once

#include <optional>
#include <vector>

#include "engine/ui/graphic.h"
#include "engine/ui/touch_shape.h"
#include "ui/base/screen_target.h"

namespace game {

// Makes all of the screen dark but for holes, which stay at what they show. A touch in a hole reaches what is
// seen there, a pull, too; everywhere else nothing can be touched.
//
//     teach_mask->Hole(ScreenTarget("mainUI/start_button"));
//     teach_mask->Hole(ScreenTarget(pad_point), {.size = {96, 60}, .is_ellipse = true});
class TeachMask final : public engine::Graphic, public engine::TouchShape {
  public:
    // In points.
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
    // 0 lets see all, 1 nothing.
    void SetDarkness(float darkness);
    // Holes are only looked through.
    void CatchAll(bool catches_all) { catches_all_ = catches_all; }
    // It's dark everywhere again, as at first.
    void Clear();

    // Whether something can be seen and touched through a hole.
    bool ShowsTarget();
    // Whether what a hole shows is on its way.
    bool IsPulled() const;
    // Whether a touch at this pixel goes through it.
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
    // Brings the hole to where its target is now. Answers whether that has changed.
    bool Follow(Cut& cut) const;
    // On the sheet.
    engine::Rect PlaceOf(const Cut& cut) const;

    std::vector<Cut> holes_;
    float darkness_ = usual_darkness;
    bool catches_all_ = false;
};

}  // namespace game
