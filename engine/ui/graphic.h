#pragma once

#include <algorithm>
#include <cmath>

#include "engine/math/vector.h"
#include "engine/render/paint_list.h"
#include "engine/scene/component.h"

namespace engine {

// What a widget is drawn on: its rectangle in whole pixels, with the lower left corner at 0, 0.
struct Sheet {
    PaintList& list;
    Rect area;
    float scale;  // pixels a point

    float Size(float points) const { return points * scale; }
    // Thin lines are never thinner than a pixel.
    float Line(float points) const { return std::max(1.0f, std::round(points * scale)); }
};

// Base of everything that is drawn on a canvas. It's put together again only after Repaint, or when its size
// has changed; moving it costs nothing. Its object gets an Area if it has none.
class Graphic : public Component {
  public:
    Graphic();
    Graphic(const Graphic& other);
    ~Graphic() override;

    // Whether it can be touched, and keeps what lies behind it from being touched.
    void SetBlocksTouches(bool blocks) { blocks_touches_ = blocks; }
    bool BlocksTouches() const { return blocks_touches_; }

    void OnCreate() override;

  protected:
    virtual void Paint(const Sheet& sheet) = 0;
    // After a change that is to be seen.
    void Repaint();
    // Pixels a point on the canvas that this is on, else 1.
    float CanvasScale() const;

  private:
    friend class Canvas;

    // The list for this size in points. While the scale is changing it is painted for that of the canvas at
    // most once, and drawn larger or smaller by `stretch`; at rest it's painted anew, and sharp.
    const PaintList& Painted(Vec2 size, float scale, float canvas_scale, float& stretch);

    PaintList list_;
    Vec2 painted_size_;
    float painted_scale_ = 0;
    float last_scale_ = 0;
    bool stale_ = true;
    bool blocks_touches_ = true;
};

}  // namespace engine
