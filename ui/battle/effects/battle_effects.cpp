#include "ui/battle/effects/battle_effects.h"

#include <cmath>

#include "engine/assets/placeholder.h"
#include "engine/render/world/draw_queue.h"
#include "ui/battle/units/battle_units.h"

namespace game {

using engine::Vec3;

void BattleEffects::Play(const PlayedEffect& effect) {
    if (effect.address == "empty" || effect.seconds <= 0) return;
    playing_.push_back({effect.place, effect.follows, engine::PlaceholderFor(effect.address).color,
                        effect.size, effect.seconds});
}

void BattleEffects::Draw(const StageFrame& frame) {
    for (Playing& burst : playing_) {
        burst.played += frame.seconds;
        if (burst.follows)
            burst.place = BattleUnits::Instance().PlaceOf(*burst.follows).value_or(burst.place);
        if (frame.Sees(burst.place, burst.size)) DrawBurst(frame, burst);
    }
    std::erase_if(playing_, [](const Playing& burst) { return burst.played >= burst.seconds; });
}

// A flash, and sparks that fly off it.
void BattleEffects::DrawBurst(const StageFrame& frame, const Playing& burst) {
    const float part = burst.played / burst.seconds;
    const float left = 1 - part;
    const float flash = burst.size * (0.7f + part);
    frame.world.DrawSprite(burst.place, {flash, flash},
                           {.color = burst.color.WithAlpha(left * 0.8f), .glow = 1});
    constexpr int sparks = 6;
    for (int i = 0; i < sparks; ++i) {
        const float angle = static_cast<float>(i) / sparks * 6.2831853f + burst.place.x;
        const Vec3 out =
            Vec3(std::cos(angle), 0.4f + 0.4f * std::sin(angle * 3), std::sin(angle)) * burst.size;
        const float size = 0.22f * burst.size * left;
        frame.world.DrawSprite(burst.place + out * (std::sqrt(part) * 0.8f), {size, size},
                               {.color = engine::Color{1, 0.95f, 0.8f, left}, .glow = 1});
    }
}

}  // namespace game

INSTANCE(game::BattleEffects)
