#pragma once

#include <span>
#include <utility>
#include <vector>

#include "engine/math/vector.h"
#include "engine/scene/component.h"

namespace tolvi {

class MathBezier {
  public:
    // The point at t of the curve with these control points, as many as there are. At 0 it is the first one
    // and at 1 the last; beyond that the curve goes on.
    static engine::Vec3 GetBezierPoint(float t, std::span<const engine::Vec3> _pos);
};

class SMathBezier {
  public:
    SMathBezier() = default;
    explicit SMathBezier(std::vector<engine::Vec3> _pos) : pos_(std::move(_pos)) {}

    engine::Vec3 GetBezierPointAtTime(float t) const { return MathBezier::GetBezierPoint(t, pos_); }

  private:
    std::vector<engine::Vec3> pos_;
};

// Moves its object along a curve, relative to the parent, and leaves it alone once it has arrived. Set the
// fields before the object appears.
class BezierPath : public engine::Component {
  public:
    engine::Vec3 StartPos;
    engine::Vec3 EndPos;
    engine::Vec3 C1Pos;
    engine::Vec3 C2Pos;
    float PathTime = 0;  // in seconds; without one it arrives at once

    void OnCreate() override;
    void OnStep() override;

  private:
    SMathBezier bezier_;
    float t_time_ = 0;
};

}  // namespace tolvi
