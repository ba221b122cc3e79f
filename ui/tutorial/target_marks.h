#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/graphic.h"
#include "ui/base/screen_target.h"

namespace game {

struct ShowArrowVO;

// Draws frames around targets, and arrows with labels that point at them. They follow their targets, and
// block no touches.
//
//     marks->Frame(ScreenTarget("battleUI/btn_start_battle"), {});
//     marks->Point(ScreenTarget(head_of_boss), "uilabel_up_mid", "先打它");
class TargetMarks final : public engine::Graphic {
  public:
    // Sizes are in points.
    struct FrameLook {
        engine::Vec2 size = {};    // in place of the target's own; needed where that is a point
        engine::Vec2 offset = {};  // to the right and up
        bool is_round = false;
    };

    TargetMarks() { SetBlocksTouches(false); }

    void Frame(ScreenTarget target, const FrameLook& look);
    // `word` says where the arrow is on the label: "uilabel_left_up" puts it at the upper end of the left
    // side, so the label lies to the right of the target. "arrow_down" has no label. Unknown words show
    // nothing.
    void Point(ScreenTarget target, std::string_view word, std::string text, engine::Vec2 offset = {});
    // Shows an arrow that a table describes.
    void Point(ScreenTarget target, const ShowArrowVO& arrow);
    static bool Knows(std::string_view word);
    void Clear();
    bool IsEmpty() const { return marks_.empty(); }

    void OnLateStep() override;

  protected:
    void Paint(const engine::Sheet& sheet) override;

  private:
    struct Mark {
        ScreenTarget target;
        engine::Vec2 offset;
        std::optional<FrameLook> frame = {};  // else it's an arrow
        engine::Vec2 way = {};                // in which the arrow points
        float along = 0;                      // where on that side it is: -1 to 1
        std::string text = {};
        std::optional<engine::Rect> seen = {};  // pixels of the screen
    };
    void PaintArrow(const engine::Sheet& sheet, const Mark& mark, const engine::Rect& target) const;

    std::vector<Mark> marks_;
    float seconds_ = 0;
    int swing_ = 0;  // of the arrows, as painted
};
using TeachArrowShow = TargetMarks;

}  // namespace game
