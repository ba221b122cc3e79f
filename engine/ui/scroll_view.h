#pragma once

#include "engine/core/signal.h"
#include "engine/ui/graphic.h"
#include "engine/ui/pointer.h"
#include "engine/ui/press_taker.h"

namespace engine {

// A window onto its first child, which may be larger: the player pulls it, or turns the wheel. A child that
// is laid out by a group grows with Area::SetFit. A thin line at its right tells how much there is above and
// below.
class ScrollView : public Graphic, public PointerHandler, public PressTaker {
  public:
    enum class Axes { Vertical, Horizontal, Both };

    explicit ScrollView(Axes axes = Axes::Vertical) : axes_(axes) {}

    // After each real change, with the new Normalized().
    Signal<Vec2> moved;

    // How far the content has moved: from its upper left corner to that of the window, in points.
    Vec2 Offset() const { return offset_; }
    void SetOffset(Vec2 offset);
    // x from 0, the left end, to 1; y from 1, the top, to 0.
    Vec2 Normalized() const;
    void SetNormalized(Vec2 position);
    // Whether there is more to see for such a pull: not at the end that it comes from.
    bool CanFollow(Vec2 pull) const;
    virtual void Stop() { speed_ = {}; }

    // Whether the player can move it. If not, his drags go to what lies around it.
    void SetMovable(bool movable) { movable_ = movable; }
    bool Movable() const { return movable_; }
    bool Dragged() const { return held_; }  // at the moment

    bool Wants(PointerStep step) const override;
    void OnPointer(const PointerEvent& event) override;
    // Whoever stops it by a touch doesn't mean what lies there.
    void BeginPress() override;
    bool HasTakenPress() const override { return was_moving_; }

    void OnCreate() override;
    void OnLateStep() override;
    void OnHide() override;

  protected:
    void Paint(const Sheet& sheet) override;
    // After the content has moved, before the listeners of `moved`.
    virtual void OnMoved() {}

    Axes Direction() const { return axes_; }
    Vec2 Speed() const { return speed_; }  // points a second

  private:
    // How far the content can move, as it's laid out by now.
    Vec2 Range() const;
    Vec2 AlongAxes(Vec2 way) const;
    bool PassOn(Vec2 way) const;

    Axes axes_;
    Vec2 offset_;
    Vec2 range_;  // as painted
    Vec2 speed_;  // points a second
    bool held_ = false;
    bool movable_ = true;
    bool was_moving_ = false;  // when it was touched
    uint64_t laid_out_ = 0;    // the changes that it has followed
};
extern template const ComponentType& ComponentType::Of<ScrollView>();

}  // namespace engine
