#pragma once

#include "engine/math/vector.h"
#include "engine/scene/component.h"

namespace engine {

// Where a widget lies within its parent. The anchors are shares of the parent's rectangle, from its lower
// left corner: equal ones pin the widget to a point, others stretch it along with the parent. Points, y up.
struct AreaLayout {
    Vec2 anchor_min = {0.5f, 0.5f};
    Vec2 anchor_max = {0.5f, 0.5f};
    Vec2 pivot = {0.5f, 0.5f};  // the point of the widget about which it turns
    Vec2 position = {};         // of the pivot, from the anchors
    Vec2 size = {100, 100};     // beyond what the anchors span

    bool operator==(const AreaLayout&) const = default;

    // As large as the parent, less these margins.
    static AreaLayout Fill(float left = 0, float top = 0, float right = 0, float bottom = 0);
    // By the distance from the parent's upper left corner, as designs are drawn.
    static AreaLayout At(float x, float y, float width, float height);
    // With the lower edge so much higher.
    AreaLayout Shortened(float by) const;
};

// The rectangle of a widget: how it is laid out, and what holds for all that is drawn below it. Its object
// may also be moved directly; the layout follows.
class Area final : public Component {
  public:
    Area() = default;
    explicit Area(const AreaLayout& layout) : layout_(layout) {}

    // Null where the object has none.
    static Area* Of(const SceneObject& object);

    AreaLayout Layout() const;
    void SetLayout(const AreaLayout& layout);

    Vec2 Position() const { return Layout().position; }
    void SetPosition(Vec2 position);
    Vec2 Pivot() const { return layout_.pivot; }
    // The real size, whatever the anchors span.
    Vec2 Size() const;
    void SetSize(Vec2 size);
    // Relative to the pivot, which is the object's own origin.
    Rect LocalRect() const;
    // In pixels of the screen; of a turned one, what it would cover upright.
    Rect ScreenRect() const;
    bool ContainsScreenPoint(Vec2 point) const;

    // Takes the width, the height or both from what the object holds: a text, a picture, a group.
    enum class Fit { Neither, Width, Height, Both };
    void SetFit(Fit fit);
    bool Fits() const { return fit_ != Fit::Neither; }
    void FitNow();

    // Nothing below is seen or touched outside of this rectangle.
    void SetClips(bool clips);
    bool Clips() const { return clips_; }
    // Of everything below, this included.
    void SetOpacity(float opacity);
    float Opacity() const { return opacity_; }
    // Moves what is seen here and below, but not what can be touched.
    void SetShift(Vec2 shift);
    Vec2 Shift() const { return shift_; }

    // Puts the object where the layout wants it. The canvas does so in each frame; call it to know at once.
    void Settle();

    void OnShow() override { Settle(); }

  private:
    Vec2 ParentSize() const;
    Vec2 AnchorPoint() const;
    void Changed();

    AreaLayout layout_;
    Vec2 settled_;  // where the object was put: if it's elsewhere, somebody moved it
    Vec2 shift_;
    float opacity_ = 1;
    Fit fit_ = Fit::Neither;
    bool clips_ = false;
};
extern template const ComponentType& ComponentType::Of<Area>();

// Something with a size of its own, for Area::SetFit.
class Measured {
  public:
    virtual ~Measured() = default;
    // With this much room from side to side.
    virtual Vec2 NaturalSize(float width) = 0;
};

}  // namespace engine
