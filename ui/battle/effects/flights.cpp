#include "ui/battle/effects/flights.h"

#include <algorithm>
#include <cmath>
#include <iterator>
#include <limits>

#include "app/services/setting_manager.h"
#include "config/records/heroes.h"
#include "engine/render/world/draw_queue.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/effects/effect_look.h"
#include "ui/battle/effects/effect_places.h"

namespace game {

using engine::Color;
using engine::Vec3;

namespace {

constexpr size_t most_flights = 400;
constexpr float laser_seconds = 1.1f;  // after its last shot

// Rows by BulletConfigVO::trajectory_type.
struct Trajectory {
    enum class Way : uint8_t { Flies, Beam, Laser, HitOnly };
    Way way = Way::Flies;
    float up = 0;     // of its length: how high over the ground the middle is pulled
    float aside = 0;  // metres
    float times = 1;  // of the time that the bullet's speed says
};
constexpr Trajectory trajectories[] = {
    {},
    {.up = 0.7f},
    {Trajectory::Way::Beam},
    {Trajectory::Way::HitOnly},
    {Trajectory::Way::Laser},
    {.aside = 8, .times = 2},
};

}  // namespace

Vec3 Flight::At(float part) const {
    const float way = tolvi::MathEase::Ease(ease, 0, 1, std::clamp(part, 0.0f, 1.0f));
    // Only a curve may swing past its end.
    if (bend == Vec3()) return Lerp(from, to, std::clamp(way, 0.0f, 1.0f));
    return Lerp(from, to, way) + bend * (2 * way * (1 - way));
}

void Flights::Launch(Flight flight) {
    const float waits = flight.waits;
    if (flying_.size() < most_flights) flying_.push_back({.flight = std::move(flight), .flown = -waits});
}

void Flights::ECSInstantiateBullet(const BulletConfigVO& bullet, Vec3 from, Vec3 to, float length,
                                   int32_t source, int32_t target) {
    const auto type = static_cast<size_t>(bullet.trajectory_type);
    if (type >= std::size(trajectories)) return;
    const Trajectory& trajectory = trajectories[type];
    const auto art = [&](size_t place) -> const std::string& {
        static const std::string none = "empty";
        return place < bullet.bullet_fx.size() ? bullet.bullet_fx[place] : none;
    };
    const EffectLook& look = EffectLook::Of(art(0));
    const std::string& hit = art(1);  // of its row, which outlives the battle

    Flight flight = {
        .from = from, .to = ChestOf(target).value_or(to), .follows = target, .color = look.color};
    if (trajectory.way == Trajectory::Way::HitOnly) {
        return BattleEffects::Instance().PlayHit(hit, flight.to, target);
    }
    if (look.shape == EffectLook::Shape::None) return;
    if (trajectory.way == Trajectory::Way::Laser) {
        flight.curve = Flight::Curve::Beam;
        flight.seconds = laser_seconds;
        return HoldLaser(int64_t{source} << 32 | static_cast<uint32_t>(target), std::move(flight));
    }
    if (trajectory.way == Trajectory::Way::Beam) {
        flight.curve = Flight::Curve::Beam;
        flight.seconds = 2;
        flight.follows.reset();  // it stays where it has hit
        BattleEffects::Instance().PlayHit(hit, flight.to, target);
        return Launch(std::move(flight));
    }
    const Vec3 along = Normalized(flight.to - flight.from);
    const float side = flying_.size() % 2 == 0 ? trajectory.aside : -trajectory.aside;
    const float speed = bullet.speed.ToFloat();
    flight.bend = Vec3(along.z, 0, -along.x) * side;
    if (trajectory.up > 0)
        flight.bend.y = trajectory.up * Distance(flight.from, flight.to) - (flight.from.y + flight.to.y) / 2;
    flight.curve = look.shape == EffectLook::Shape::Arrow ? Flight::Curve::Arrow : Flight::Curve::Orb;
    flight.seconds = speed > 0 ? trajectory.times * length / speed : 0.15f;
    struct Hit {
        const std::string* art;
        int32_t target;
        void operator()(Vec3 end) const { BattleEffects::Instance().PlayHit(*art, end, target); }
    };
    flight.arrived = Hit{&hit, target};
    Launch(std::move(flight));
}

void Flights::HoldLaser(int64_t key, Flight flight) {
    const auto held =
        std::find_if(flying_.begin(), flying_.end(), [&](const Flying& one) { return one.laser == key; });
    if (held != flying_.end()) {
        held->flown = 0;
    } else if (flying_.size() < most_flights) {
        flying_.push_back({.flight = std::move(flight), .laser = key});
    }
}

// With effects off, most flights aren't drawn but still arrive: `arrived` must be called.
void Flights::Draw(const StageFrame& frame) {
    const bool has_effects = SettingManager::Instance().GetEffectType() > 0;
    for (Flying& flying : flying_) {
        flying.flown += frame.seconds;
        Flight& flight = flying.flight;
        if (flight.follows) {
            const std::optional<Vec3> target =
                flight.above_foot ? FootOf(*flight.follows) : ChestOf(*flight.follows);
            if (target) flight.to = *target + flight.above_foot.value_or(Vec3());
            if (!target && flight.ends_with_target) {
                flying.flown = std::numeric_limits<float>::max();
                continue;
            }
        }
        if (has_effects || flight.tells) DrawOne(frame, flying);
    }
    const auto arrived = std::partition(flying_.begin(), flying_.end(), [](const Flying& flying) {
        return flying.flown < flying.flight.seconds + flying.flight.stays;
    });
    // Moved out of the list first: an `arrived` may launch the next flight.
    std::move(arrived, flying_.end(), std::back_inserter(arrived_));
    flying_.erase(arrived, flying_.end());
    for (const Flying& flying : arrived_) {
        if (flying.flight.arrived) flying.flight.arrived(flying.flight.to);
    }
    arrived_.clear();
}

void Flights::DrawOne(const StageFrame& frame, const Flying& flying) {
    const Flight& flight = flying.flight;
    const float part = std::min(1.0f, flying.flown / flight.seconds);
    const auto line = [&](Vec3 from, Vec3 to, float width, const Color& color, float glow) {
        frame.world.DrawLine(from, to, width * flight.size, {.color = color, .glow = glow});
    };
    if (flight.curve == Flight::Curve::Beam) {
        const float strength = std::min(1.0f, (1 - part) * 3);
        const float width = 0.9f + 0.1f * std::sin(flying.flown * 60);
        line(flight.from, flight.to, 0.75f * width * strength, flight.color.WithAlpha(0.8f), 0.5f);
        line(flight.from, flight.to, 0.22f * width * strength, {1, 1, 1, strength}, 0.6f);
        return;
    }
    const Vec3 head = flight.At(part);
    if (!frame.Sees(head, 3)) return;
    const Vec3 tail = flight.At(part - 0.3f);
    const Vec3 neck = Lerp(tail, head, 0.55f);
    line(tail, head, 0.3f, flight.color.WithAlpha(0.6f), 0.3f);
    line(neck, head, 0.14f, {1, 1, 1, 0.95f}, 0.4f);
    if (flight.curve == Flight::Curve::Arrow) {
        const Vec3 way = Normalized(head - tail);
        line(head - way * 0.9f, head, 0.09f, engine::Hex(0x6b4a2c), 0);
        line(head - way * 0.22f, head, 0.2f, engine::Hex(0xe8eef5), 0);
        return;
    }
    const auto spot = [&](float size, const Color& color) {
        frame.world.DrawSprite(head, engine::Vec2{size, size} * flight.size, {.color = color, .glow = 0.3f});
    };
    spot(1.1f, flight.color.WithAlpha(0.8f));
    spot(0.5f, {1, 1, 1, 1});
}

}  // namespace game

INSTANCE(game::Flights)
