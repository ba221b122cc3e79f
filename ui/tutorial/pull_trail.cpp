/*
 * Paints a row of lights from one screen target to another, with one brighter light running along
 * it. Lead sets both targets, and OnLateStep finds them anew in each frame and keeps their centers
 * and the light's number for Paint. Draw and LightAt use no members, so other painters can call
 * them, too.
 */
#include "ui/tutorial/pull_trail.h"

#include <cmath>

#include "engine/scene/runtime.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"

namespace game {

using engine::Vec2;

namespace {

constexpr int lights = 12;
constexpr float turn = 1.2f;  // seconds, with a rest at its end

}  // namespace

void PullTrail::Lead(ScreenTarget from, ScreenTarget to) {
    from_ = std::move(from);
    to_ = std::move(to);
    seconds_ = 0;
    Object().SetActive(true);
    OnLateStep();
}

void PullTrail::OnLateStep() {
    const std::optional<engine::Rect> from = from_.Find(), to = to_.Find();
    std::optional<std::pair<Vec2, Vec2>> ends;
    if (from && to) ends.emplace(from->Center(), to->Center());
    seconds_ = std::fmod(seconds_ + static_cast<float>(engine::Runtime::Current().Clock().delta), turn);
    const int lit = LightAt(seconds_);
    if (std::exchange(ends_, ends) != ends || std::exchange(lit_, lit) != lit) Repaint();
}

void PullTrail::Paint(const engine::Sheet& sheet) {
    if (!ends_) return;
    const Vec2 origin = engine::Area::Of(Object())->ScreenRect().Min();
    Draw(sheet.list, ends_->first - origin, ends_->second - origin, sheet.scale, lit_);
}

int PullTrail::LightAt(float seconds) {
    constexpr int rest = 4;  // lights
    // The 1.2 seconds are split into 12 + 4 parts of 0.075 seconds. At 0.6 seconds the result is
    // 8; from 12 to 15 it matches no light, which makes the rest.
    return static_cast<int>(std::fmod(seconds, turn) / turn * (lights + rest));
}

// Draws the lights along an arc that leaves both ends free.
void PullTrail::Draw(engine::PaintList& list, Vec2 from, Vec2 to, float point, int lit) {
    constexpr float begin = 0.2f, end = 0.88f;  // of the way
    // The bend is sideways only, and 4 * at * (1 - at) peaks at 1 halfway: on a way of 100 pixels
    // straight up, the arc's middle lies 12 pixels to the left.
    const Vec2 bend = Vec2{to.x < from.x ? 1.0f : -1.0f, 0} * (Distance(from, to) * 0.12f);
    for (int light = 0; light < lights; ++light) {
        const float part = static_cast<float>(light) / (lights - 1);
        const float at = begin + (end - begin) * part;
        const Vec2 place = from + (to - from) * at + bend * (4 * at * (1 - at));
        const bool is_lit = light == lit;
        const float size = point * (8 + 8 * part + (is_lit ? 4.0f : 0.0f));
        const engine::Color color = is_lit ? engine::Hex(0xfff3d6) : engine::look::gold;
        list.Box({place.x - size / 2, place.y - size / 2, size, size}, color, size / 2);
    }
}

}  // namespace game
