#include "ui/battle/units/battle_units.h"

#include <algorithm>

#include "battle/combat/attack/damage_tips.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/soldiers/pvp_soldier_events.h"
#include "battle/combat/unit_events.h"
#include "battle/units/unit_records.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

using engine::Bind;
using engine::Vec3;

namespace {

constexpr float time_to_fall = 2;
// Seconds. An enemy who reaches the base strikes first, and dies a second later.
constexpr float time_to_begin_falling = 3;
constexpr float seconds_of_flash = 0.12f;
constexpr float time_to_sink = 0.6f;

engine::Color TintOf(const Unit& unit) {
    constexpr engine::Color soul = engine::Hex(0x9fd8ff);
    constexpr engine::Color shadow = engine::Hex(0xa884f0);  // of another one
    engine::Color tint = unit.is_soul ? soul : unit.is_black ? shadow : engine::Color();
    const float light = 1 + unit.flash / seconds_of_flash * 1.1f;
    return {tint.r * light, tint.g * light, tint.b * light, tint.a};
}

// Things don't fall over: they sink into the ground. Returns which part of one has sunk.
float SunkPart(const Unit& unit) {
    return unit.is_thing && unit.clip == Clip::Death ? std::min(1.0f, unit.clip_seconds / time_to_sink) : 0;
}

void Fall(Unit& unit) {
    unit.clip = Clip::Death;
    unit.clip_seconds = 0;
    unit.left = time_to_fall;
}

}  // namespace

void BattleUnits::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::ECS_SOLDIER_PLAY_ANIMATION, Bind<&BattleUnits::AddPlayAnimationData>(this));
    Listen(EVENT_DEFINE::ECS_SUMMON_SOLDIER_PLAY_ANIMATION, Bind<&BattleUnits::AddPlayAnimationData>(this));
    Listen(EVENT_DEFINE::ECS_TRANSFORM_ANIMATION, Bind<&BattleUnits::AddTransformAnimation>(this));
    Listen(EVENT_DEFINE::DAMAGE_TIPS, Bind<&BattleUnits::Flash>(this));
}

void BattleUnits::Clear() {
    units_.clear();
    places_.clear();
    requests_.clear();
    jumping_.clear();
    vanishing_.clear();
    is_over_ = false;
}

// The battle's last frame may have asked for something: the fall of the boss whose death decides it.
void BattleUnits::Exit() {
    StartClips();
    StagePart::Exit();
}

const Unit* BattleUnits::Find(int32_t smid) const {
    const auto found = places_.find(smid);
    return found == places_.end() ? nullptr : &units_[found->second];
}

std::optional<Vec3> BattleUnits::GetSoldierGraphPos(int32_t smid) const {
    const Unit* unit = Find(smid);
    return unit ? std::optional(unit->place) : std::nullopt;
}

std::optional<Vec3> BattleUnits::HeadOf(int32_t smid) const {
    const Unit* unit = Find(smid);
    return unit ? std::optional(HeadOf(*unit)) : std::nullopt;
}

Vec3 BattleUnits::HeadOf(const Unit& unit) const {
    return unit.place + Vec3(0, UnitFigures::Instance().Height(unit.figure) * unit.size, 0);
}

void BattleUnits::AddTransformAnimation(int32_t smid, bool is_smooth) {
    if (!is_smooth) jumping_.push_back(smid);
}

void BattleUnits::Flash(const DamageTips& hit) {
    const auto found = places_.find(hit.target_smid);
    if (found != places_.end() && hit.damage > 0) units_[found->second].flash = seconds_of_flash;
}

void BattleUnits::AddPlayAnimationData(int32_t smid, int32_t clip, float speed) {
    requests_.push_back({smid, clip, speed});
}

void BattleUnits::Gesture(int32_t smid, Clip clip, float seconds) {
    const auto found = places_.find(smid);
    if (found == places_.end()) return;
    Unit& unit = units_[found->second];
    unit.gesture = clip;
    unit.gesture_seconds = 0;
    unit.gesture_left = seconds;
}

void BattleUnits::FallAll() {
    is_over_ = true;
    for (Unit& unit : units_) {
        unit.is_there = false;
        if (unit.clip != Clip::Death) Fall(unit);
    }
}

void BattleUnits::Follow(float seconds) {
    const UnitStep step = BeginUnitStep(seconds);
    for (Unit& unit : units_) unit.is_there = false;
    for (const UnitRules& rules : AllUnitRules()) Compare(rules, step);
    StartClips();
    PutInPlaces(step);
    for (Unit& unit : units_) {
        if (unit.is_there) unit.rules->move(step, unit);
    }
    LetGo(seconds);
}

void BattleUnits::Compare(const UnitRules& rules, const UnitStep& step) {
    size_t next = 0;
    for (const int32_t smid : rules.ids(step)) {
        // units_ has the order of the battle's list, but still has those who have died, so most units are
        // found without a search.
        if (next >= units_.size() || units_[next].smid != smid) {
            const auto [place, is_new] = places_.try_emplace(smid, units_.size());
            if (is_new) {
                Unit unit{.smid = smid, .rules = &rules};
                if (rules.meet(step, unit)) {
                    units_.push_back(unit);
                } else {
                    places_.erase(place);
                    continue;
                }
            }
            next = place->second;
        }
        units_[next++].is_there = true;
    }
}

void BattleUnits::PutInPlaces(const UnitStep& step) {
    for (const int32_t smid : jumping_) {
        const auto found = places_.find(smid);
        if (found != places_.end()) PutInPlace(step, units_[found->second]);
    }
    jumping_.clear();
}

void BattleUnits::StartClips() {
    for (const Request& request : requests_) {
        const auto found = places_.find(request.smid);
        if (found == places_.end()) continue;
        Unit& unit = units_[found->second];
        if (unit.is_thing) continue;
        const std::span<const Clip> clips = unit.rules->clips;
        if (request.clip < 0 || request.clip >= static_cast<int32_t>(clips.size())) continue;
        unit.clip_speed = request.speed > 0 ? request.speed : 1;
        const Clip clip = clips[static_cast<size_t>(request.clip)];
        // One that is asked for again goes on. But who strikes a second time strikes anew.
        const bool is_over = clip == Clip::Attack && unit.clip_seconds >= GPUSkinningAnimation::Length(clip);
        if (unit.clip != clip || is_over) unit.clip_seconds = 0;
        unit.clip = clip;
        if (unit.clip == Clip::Death) unit.left = time_to_fall;
    }
    requests_.clear();
    for (const int32_t smid : vanishing_) {
        const auto found = places_.find(smid);
        if (found != places_.end()) units_[found->second].left = units_[found->second].gesture_left = 0;
    }
    vanishing_.clear();
}

void BattleUnits::LetGo(float seconds) {
    for (Unit& unit : units_) {
        if (unit.is_there || (unit.is_soul && unit.gesture_left > 0)) continue;
        if (unit.left < 0 && (unit.is_soul || unit.is_thing)) {  // of which the battle says nothing more
            Fall(unit);
        } else if (unit.left < 0) {
            unit.left = time_to_begin_falling;
        }
        unit.left -= seconds;
    }
    const auto has_gone = [](const Unit& unit) { return !unit.is_there && unit.left <= 0; };
    const auto first = std::ranges::find_if(units_, has_gone);
    if (first == units_.end()) return;
    // Removes the units that have gone; the others keep their order.
    auto to = static_cast<size_t>(first - units_.begin());
    for (size_t from = to; from < units_.size(); ++from) {
        if (has_gone(units_[from])) {
            places_.erase(units_[from].smid);
        } else {
            places_[units_[from].smid] = to;
            units_[to++] = units_[from];
        }
    }
    units_.resize(to);
}

void BattleUnits::Draw(const StageFrame& frame) {
    if (is_over_) LetGo(frame.seconds);
    UnitFigures& figures = UnitFigures::Instance();
    for (Unit& unit : units_) {
        unit.clip_seconds += frame.seconds * (GPUSkinningAnimation::Loops(unit.clip) ? unit.clip_speed : 1);
        unit.flash = std::max(0.0f, unit.flash - frame.seconds);
        const bool has_gesture = unit.gesture_left > 0;
        unit.gesture_seconds += frame.seconds;
        unit.gesture_left -= frame.seconds;
        // Shifts the step of each unit, so that those who walk together don't march in step.
        const float shift = unit.clip == Clip::Move ? static_cast<float>(unit.smid % 7) * 0.11f : 0;
        const float sunk = SunkPart(unit);
        figures.Show({.figure = unit.figure,
                      .place = unit.place + (unit.place - HeadOf(unit)) * sunk,
                      .forward = unit.forward,
                      .size = unit.size,
                      .shadow_size = unit.shadow_size * (1 - sunk),
                      .clip = unit.is_thing ? Clip::Idle
                              : has_gesture ? unit.gesture
                                            : unit.clip,
                      .seconds = unit.is_thing ? 0
                                 : has_gesture ? unit.gesture_seconds
                                               : unit.clip_seconds + shift,
                      .is_black = unit.is_black,
                      .is_somebody = unit.type != EnemyType::NORMAL,
                      .tint = TintOf(unit)});
    }
}

}  // namespace game

INSTANCE(game::BattleUnits)
