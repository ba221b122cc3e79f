#include "ui/collection/illustrated/book_flight.h"

#include <algorithm>
#include <random>

#include "engine/scene/runtime.h"
#include "engine/ui/area.h"
#include "engine/ui/look.h"

namespace game {

using engine::Vec2;

namespace {

constexpr float scattering = 0.25f, flight = 0.6f;  // seconds

float Between(float least, float most) {
    static std::mt19937 generator{std::random_device()()};
    return std::uniform_real_distribution(least, most)(generator);
}

}  // namespace

void BookFlight::AddFly(Vec2 from, int32_t entry) {
    constexpr int badges = 10;
    const float scale = CanvasScale();
    for (int i = 0; i < badges; ++i) {
        Vec2 away = {Between(-40, 40), Between(-40, 40)};
        away += {away.x < 0 ? -10.0f : 10.0f, away.y < 0 ? -10.0f : 10.0f};
        const Vec2 scattered = from + away * scale;
        // A badge first flies aside, and then in a curve to its target.
        const Vec2 bend = {(scattered.x + target.x) / 2,
                           away.x * scale + (away.y < 0 ? scattered.y : target.y)};
        badges_.push_back({entry, from, scattered, bend, -Between(0, 0.1f)});
    }
}

void BookFlight::FlyStart(int32_t entry) {
    for (Badge& badge : badges_) badge.flies |= badge.entry == entry;
}

void BookFlight::Clear() {
    badges_.clear();
    Repaint();
}

void BookFlight::OnStep() {
    const auto seconds = static_cast<float>(engine::Runtime::Current().Clock().delta);
    bool is_any_flying = false;
    for (Badge& badge : badges_) {
        if (!badge.flies) continue;
        badge.time += seconds;
        is_any_flying = true;
    }
    if (!is_any_flying) return;
    const size_t arrived =
        std::erase_if(badges_, [](const Badge& badge) { return badge.time >= scattering + flight; });
    if (arrived > 0 && has_arrived) has_arrived();
    Repaint();
}

Vec2 BookFlight::PlaceOf(const Badge& badge) const {
    if (badge.time < scattering) return engine::Lerp(badge.from, badge.scattered, badge.time / scattering);
    const float share = std::min((badge.time - scattering) / flight, 1.0f);
    return engine::Lerp(engine::Lerp(badge.scattered, badge.bend, share),
                        engine::Lerp(badge.bend, target, share), share);
}

void BookFlight::Paint(const engine::Sheet& sheet) {
    const Vec2 corner = engine::Area::Of(Object())->ScreenRect().Min();
    const float size = sheet.Size(22);
    for (const Badge& badge : badges_) {
        if (!badge.flies || badge.time < 0) continue;
        const Vec2 place = PlaceOf(badge) - corner;
        sheet.list.Icon("laurels", {place.x - size / 2, place.y - size / 2, size, size}, engine::look::gold);
    }
}

}  // namespace game
