/*
 * Sums control points by weights that depend on t, and steps an object along such a curve until t
 * reaches 1.
 */
#include "base/bezier.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/runtime.h"
#include "engine/scene/scene_object.h"

namespace tolvi {

using engine::Vec3;

Vec3 MathBezier::GetBezierPoint(float t, std::span<const Vec3> _pos) {
    Vec3 point;
    const int last = static_cast<int>(_pos.size()) - 1;
    double choices = 1;  // in how many ways k of the others can be picked
    for (int k = 0; k <= last; ++k) {
        const auto weight = static_cast<float>(choices * std::pow(t, k) * std::pow(1 - t, last - k));
        point += _pos[k] * weight;
        // Leads from one binomial coefficient to the next: four points give 1, 3, 3, 1.
        choices = choices * (last - k) / (k + 1);
    }
    return point;
}

void BezierPath::OnCreate() {
    bezier_ = SMathBezier({StartPos, C1Pos, C2Pos, EndPos});
}

void BezierPath::OnStep() {
    if (t_time_ == 1) return;
    const auto passed = static_cast<float>(engine::Runtime::Current().Clock().delta);
    // The cap lands on exactly 1, which the test above waits for. With a PathTime of 2, a step of
    // 0.5 adds 0.25.
    t_time_ = PathTime > 0 ? std::min(t_time_ + passed / PathTime, 1.0f) : 1;
    Object().SetLocalPosition(bezier_.GetBezierPointAtTime(t_time_));
}

}  // namespace tolvi
