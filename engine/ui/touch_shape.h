#pragma once

#include "engine/math/vector.h"

namespace engine {

// What a Graphic also derives from when it isn't touched everywhere within its rectangle: something with
// holes, through which touches reach what lies behind it.
class TouchShape {
  public:
    virtual ~TouchShape() = default;
    // At this pixel of the screen.
    virtual bool CatchesAt(Vec2 point) const = 0;
};

}  // namespace engine
