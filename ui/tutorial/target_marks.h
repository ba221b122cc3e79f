#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "engine/ui/graphic.h"
#include "ui/base/screen_target.h"

namespace game {

struct ShowArrowVO;

// Frames around things, and arrows that say something of them, wherever these move. Nothing gets darker, and
// all can still be touched.
//
//     marks->Frame(ScreenTarget("battleUI/btn_start_battle"), {});
//     marks->Point(ScreenTarget(head_of_boss), "uilabel_up_mid", "先打它");
class TargetMarks final : public engine::Graphic {
  public:
    // In points.
    struct FrameLook {
        engine::Vec2 size = {};    // in place of the target's own; needed where that is a point
        engine::Vec2 offset = {};  // to the right and up
        bool is_round = false;
    };

    TargetMarks() { SetBlocksTouches(false); }

    void Frame(ScreenTarget target, const FrameLook& look);
    // The word tells at which side of the target the label lies, and where the arrow is on it: that of
    // "uilabel_left_up" leaves the label at its right side, near the upper end. "arrow_down" has no label.
    // Other words show nothing.
    void Point(ScreenTarget target, std::string_view word, std::string text, engine::Vec2 offset = {});
    // As tables say it.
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
