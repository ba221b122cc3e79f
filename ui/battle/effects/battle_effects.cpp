#include "ui/battle/effects/battle_effects.h"

#include <algorithm>
#include <array>
#include <cmath>

#include "battle/combat/effect_events.h"
#include "engine/assets/placeholder.h"
#include "engine/render/world/draw_queue.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/units/battle_units.h"

namespace game {

using engine::Bind;
using engine::Vec3;

namespace {

constexpr engine::Fixed usual_seconds = 2;
constexpr float longest_burst = 0.7f;  // seconds: without art nobody wants to look at it longer

}  // namespace

void BattleEffects::Play(const PlayedEffect& effect) {
    if (effect.address == "empty" || effect.seconds <= 0) return;
    playing_.push_back({effect.place, effect.follows, engine::PlaceholderFor(effect.address).color,
                        effect.size, std::min(effect.seconds, longest_burst)});
}

void BattleEffects::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::PLAY_EFFECT_TIME, Bind<&BattleEffects::PlayForTime>(this));
    Listen(EVENT_DEFINE::EFFECT_SOLDIER_SELF, Bind<&BattleEffects::PlayOnEnemy>(this));
    Listen(EVENT_DEFINE::BATTLE_SUMMON_PLAYER_EFFECT, Bind<&BattleEffects::PlaySummon>(this));
    Listen(EVENT_DEFINE::BATTLE_PLAY_FETTER_EFFECT, Bind<&BattleEffects::PlayBond>(this));
}

void BattleEffects::PlayForTime(std::string_view address, engine::FixedVec3 place, engine::Fixed seconds) {
    Play({.address = address, .place = BattleField::Instance().ToWorld(place), .seconds = seconds.ToFloat()});
}

void BattleEffects::PlayOnEnemy(std::string_view address, int32_t smid, engine::Fixed seconds) {
    const std::optional<Vec3> place = BattleUnits::Instance().PlaceOf(smid);
    if (place) Play({.address = address, .place = *place + Vec3(0, 0.8f, 0), .seconds = seconds.ToFloat()});
}

void BattleEffects::PlaySummon(std::string_view address, engine::FixedVec3 place) {
    PlayForTime(address, place, usual_seconds);
}

void BattleEffects::PlayBond(int32_t color, engine::FixedVec3 place) {
    constexpr std::array bonds = {"FX/Fetter/jiban_lan", "FX/Fetter/jiban_zi", "FX/Fetter/jiban_huang"};
    if (color < 0 || color >= static_cast<int32_t>(bonds.size())) return;
    PlayForTime(bonds[static_cast<size_t>(color)], place, usual_seconds);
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
