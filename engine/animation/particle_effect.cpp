/*
 * Draws a burst of sprites that fly outwards from the object, and single emitted sparks that fade
 * where they are. OnShow plugs Advance into the animation phase and OnHide unplugs it. Advance
 * moves time_ and the ages of the sparks on, and OnLateStep draws from them without changing
 * either. The burst is drawn while visible_sparks_ is set; playing_ only decides whether another
 * lap may follow.
 */
#include "engine/animation/particle_effect.h"

#include <algorithm>
#include <cmath>

#include "engine/render/display.h"
#include "engine/scene/runtime.h"

namespace engine {

namespace {

constexpr int spark_count = 14;

// Evenly over a ball, the first at the top.
Vec3 Direction(int spark) {
    // The heights are the middles of 14 equal bands, from about 0.96 for spark 0 to -0.93 for
    // spark 13, so the root below never gets a negative number.
    const float y = 1 - 2 * (static_cast<float>(spark) + 0.5f) / spark_count;
    const float around = static_cast<float>(spark) * 2.4f;  // the golden angle
    const float side = std::sqrt(1 - y * y);
    return {side * std::cos(around), y, side * std::sin(around)};
}

}  // namespace

template <class Action>
void ParticleEffect::ForAllBelow(Action action) {
    const auto visit = [&](const auto& self, SceneObject& object) -> void {
        for (const auto& component : object.Components()) {
            if (auto* effect = dynamic_cast<ParticleEffect*>(component.get())) action(*effect);
        }
        for (SceneObject* child : object.Children()) self(self, *child);
    };
    visit(visit, Object());
}

void ParticleEffect::Play() {
    ForAllBelow([](ParticleEffect& effect) {
        effect.playing_ = effect.visible_sparks_ = true;
        effect.time_ = 0;
    });
}

void ParticleEffect::Stop() {
    ForAllBelow([](ParticleEffect& effect) { effect.playing_ = false; });
}

void ParticleEffect::Clear() {
    ForAllBelow([](ParticleEffect& effect) {
        effect.visible_sparks_ = false;
        effect.emitted_.clear();
    });
}

void ParticleEffect::Emit(Vec3 position, float degrees) {
    emitted_.push_back({position, degrees, 0});
}

void ParticleEffect::OnShow() {
    Component::OnShow();
    if (play_on_show) {
        playing_ = visible_sparks_ = true;
        time_ = 0;
    }
    Runtime::Current().Plug(Phase::Animation, Bind<&ParticleEffect::Advance>(this));
}

void ParticleEffect::OnHide() {
    Runtime::Current().Unplug(Phase::Animation, Bind<&ParticleEffect::Advance>(this));
    Component::OnHide();
}

void ParticleEffect::Advance() {
    const double delta = Runtime::Current().Clock().delta;
    for (Spark& spark : emitted_) spark.age += delta;
    std::erase_if(emitted_, [&](const Spark& spark) { return spark.age >= seconds; });

    if (!visible_sparks_) return;
    time_ += delta;
    if (time_ < seconds) return;
    // After Stop, playing_ is false, so a looping burst finishes its lap and then vanishes. A new
    // lap keeps what the last one overshot: 2.3 s with seconds at 1 goes on at 0.3. Without the
    // check for seconds above 0, fmod could give NaN.
    if (playing_ && looping && seconds > 0) {
        time_ = std::fmod(time_, seconds);
    } else {
        playing_ = visible_sparks_ = false;
    }
}

void ParticleEffect::OnLateStep() {
    if (!Display::Exists() || seconds <= 0) return;
    DrawQueue& world = Display::Current().World();
    const Vec2 size = Vec2{start_size.x, start_size.y} * (0.25f * size_multiplier);
    for (const Spark& spark : emitted_) {
        const float left = 1 - static_cast<float>(spark.age) / seconds;
        world.DrawSprite(spark.position, size * 4, {color.WithAlpha(color.a * left), spark.degrees, 0.5f});
    }
    if (!visible_sparks_) return;
    const float progress = static_cast<float>(time_) / seconds;
    // Fast at first, then slower: after half the time the sparks have gone 0.75 of their way.
    const float distance = 0.8f * size_multiplier * (1 - (1 - progress) * (1 - progress));
    for (int i = 0; i < spark_count; ++i) {
        world.DrawSprite(Object().ToWorld(Direction(i) * distance), size * (1 - progress * 0.7f),
                         {color.WithAlpha(color.a * (1 - progress)), 0, 0.7f});
    }
}

}  // namespace engine
