#pragma once

#include <optional>
#include <utility>

#include "engine/ui/graphic.h"
#include "ui/base/screen_target.h"

namespace game {

// Lights that run from a thing to the place that the player should drag it to.
//
//     teach_arrow_move->Lead(ScreenTarget(card), ScreenTarget(pad_point));
class PullTrail final : public engine::Graphic {
  public:
    PullTrail() { SetBlocksTouches(false); }

    void Lead(ScreenTarget from, ScreenTarget to);
    // Both ends in pixels; empty while one of them can't be seen.
    std::optional<std::pair<engine::Vec2, engine::Vec2>> Ends() const { return ends_; }
    void OnLateStep() override;

    // Draws a trail onto any list, in pixels. `point` is the size of a point there, and `lit` is the
    // brightest light.
    static void Draw(engine::PaintList& list, engine::Vec2 from, engine::Vec2 to, float point, int lit);
    static int LightAt(float seconds);

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    ScreenTarget from_, to_;
    std::optional<std::pair<engine::Vec2, engine::Vec2>> ends_;
    float seconds_ = 0;
    int lit_ = 0;  // the light that is brightest
};
using TutorialArrowMove = PullTrail;

}  // namespace game
