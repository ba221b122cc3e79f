#include "ui/battle/effects/flights.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "battle/combat/effect_events.h"
#include "config/records/heroes.h"
#include "engine/assets/placeholder.h"
#include "engine/render/world/draw_queue.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/units/battle_units.h"
#include "ui/battle/units/hero_mode_manager.h"

namespace game {

using engine::Bind;
using engine::Vec3;

namespace {

constexpr float chest = 0.6f;  // of the height

// By BulletConfigVO::trajectory_type.
constexpr Flight::Curve curves[] = {Flight::Curve::Straight, Flight::Curve::Arc,  Flight::Curve::Beam,
                                    Flight::Curve::Beam,     Flight::Curve::Beam, Flight::Curve::Arc};

Vec3 ChestOf(int32_t smid, Vec3 otherwise) {
    const Unit* unit = BattleUnits::Instance().Find(smid);
    if (!unit) return otherwise + Vec3(0, 1, 0);
    return Lerp(unit->place, BattleUnits::Instance().HeadOf(*unit), chest);
}

}  // namespace

void Flights::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::EVENT_SHOW_BULLET_EFFECT, Bind<&Flights::Shoot>(this));
}

void Flights::Shoot(bool, engine::FixedVec3 from, engine::FixedVec3 to, TableRow<BulletConfigVO> bullet,
                    int32_t source, int32_t target) {
    const BattleField& field = BattleField::Instance();
    const HeroModel* hero = HeroModeManager::Instance().GetModel(source);
    const auto type = static_cast<size_t>(std::clamp(bullet->trajectory_type, 0, 5));
    // As long as in the battle, however much its map is stretched.
    const float speed = bullet->speed.ToFloat();
    const float length = Distance(from, to).ToFloat();
    const std::string art = bullet->bullet_fx.empty() ? bullet->id : bullet->bullet_fx[0];
    Launch({.from = hero ? hero->GetAttackPosition() : ChestOf(source, field.ToWorld(from)),
            .to = ChestOf(target, field.ToWorld(to)),
            .follows = target,
            .curve = curves[type],
            .seconds = curves[type] == Flight::Curve::Beam || speed <= 0 ? 0.15f : length / speed,
            .color = engine::PlaceholderFor(art).color,
            .arrived = [art](Vec3 end) {
                BattleEffects::Instance().Play({.address = art, .place = end, .seconds = 0.35f});
            }});
}

void Flights::Draw(const StageFrame& frame) {
    for (Flying& flying : flying_) {
        flying.flown += frame.seconds;
        if (flying.flight.follows)
            flying.flight.to = ChestOf(*flying.flight.follows, flying.flight.to - Vec3(0, 1, 0));
        DrawOne(frame, flying);
    }
    // Whoever hears of an end may launch the next one.
    const auto arrived = std::stable_partition(flying_.begin(), flying_.end(), [](const Flying& flying) {
        return flying.flown < flying.flight.seconds;
    });
    const std::vector<Flying> ended(std::make_move_iterator(arrived), std::make_move_iterator(flying_.end()));
    flying_.erase(arrived, flying_.end());
    for (const Flying& flying : ended) {
        if (flying.flight.arrived) flying.flight.arrived(flying.flight.to);
    }
}

void Flights::DrawOne(const StageFrame& frame, const Flying& flying) {
    const Flight& flight = flying.flight;
    const engine::Color white = {1, 1, 1, 0.95f};
    if (flight.curve == Flight::Curve::Beam) {
        frame.world.DrawLine(flight.from, flight.to, 0.5f * flight.size, {.color = flight.color, .glow = 1});
        frame.world.DrawLine(flight.from, flight.to, 0.16f * flight.size, {.color = white, .glow = 1});
        return;
    }
    const auto at = [&](float part) {
        const float height =
            flight.curve == Flight::Curve::Arc ? 0.22f * Distance(flight.from, flight.to) : 0;
        return Lerp(flight.from, flight.to, part) + Vec3(0, height * 4 * part * (1 - part), 0);
    };
    const float part = std::min(1.0f, flying.flown / flight.seconds);
    const Vec3 head = at(part);
    const Vec3 tail = at(std::max(0.0f, part - 0.22f));
    frame.world.DrawLine(tail, head, 0.3f * flight.size, {.color = flight.color.WithAlpha(0.8f), .glow = 1});
    frame.world.DrawLine(Lerp(tail, head, 0.5f), head, 0.12f * flight.size, {.color = white, .glow = 1});
    frame.world.DrawSprite(head, engine::Vec2{0.55f, 0.55f} * flight.size,
                           {.color = flight.color, .glow = 1});
}

}  // namespace game

INSTANCE(game::Flights)
