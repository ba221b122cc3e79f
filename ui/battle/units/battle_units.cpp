#include "ui/battle/units/battle_units.h"

#include "battle/combat/unit_events.h"
#include "battle/units/unit_records.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

using engine::Bind;
using engine::Vec3;

namespace {

constexpr float time_to_fall = 2;
// Those who reach the base strike first, and die a second later.
constexpr float time_to_begin_falling = 3;

}  // namespace

void BattleUnits::Enter(const StageStart&, engine::SceneObject&) {
    Listen(EVENT_DEFINE::ECS_SOLDIER_PLAY_ANIMATION, Bind<&BattleUnits::Play>(this));
    Listen(EVENT_DEFINE::ECS_SUMMON_SOLDIER_PLAY_ANIMATION, Bind<&BattleUnits::Play>(this));
}

void BattleUnits::Clear() {
    units_.clear();
    places_.clear();
    is_there_.clear();
    requests_.clear();
}

const Unit* BattleUnits::Find(int32_t smid) const {
    const auto found = places_.find(smid);
    return found == places_.end() ? nullptr : &units_[found->second];
}

std::optional<Vec3> BattleUnits::PlaceOf(int32_t smid) const {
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

void BattleUnits::Play(int32_t smid, int32_t clip, float speed) {
    requests_.push_back({smid, clip, speed});
}

void BattleUnits::Follow(float seconds) {
    is_there_.assign(units_.size(), false);
    for (const UnitRules& rules : AllUnitRules()) Compare(rules);
    StartClips();
    const BattleField& field = BattleField::Instance();
    for (size_t i = 0; i < units_.size(); ++i) {
        Unit& unit = units_[i];
        UnitMotion motion;
        if (is_there_[i] && unit.rules->read(unit.smid, motion)) {
            unit.rules->walk(field, motion, seconds, unit);
        }
    }
    LetGo(seconds);
}

void BattleUnits::Compare(const UnitRules& rules) {
    for (const int32_t smid : rules.ids()) {
        const auto [place, is_new] = places_.try_emplace(smid, units_.size());
        if (!is_new) {
            is_there_[place->second] = true;
            continue;
        }
        Unit unit{.smid = smid, .rules = &rules};
        if (rules.meet(smid, unit)) {
            units_.push_back(unit);
            is_there_.push_back(true);
        } else {
            places_.erase(place);
        }
    }
}

void BattleUnits::StartClips() {
    for (const Request& request : requests_) {
        const auto found = places_.find(request.smid);
        if (found == places_.end()) continue;
        Unit& unit = units_[found->second];
        const std::span<const Clip> clips = unit.rules->clips;
        if (request.clip < 0 || request.clip >= static_cast<int32_t>(clips.size())) continue;
        unit.clip_speed = request.speed > 0 ? request.speed : 1;
        const Clip clip = clips[static_cast<size_t>(request.clip)];
        if (unit.clip != clip) unit.clip_seconds = 0;
        unit.clip = clip;
        if (unit.clip == Clip::Death) unit.left = time_to_fall;
    }
    requests_.clear();
}

void BattleUnits::LetGo(float seconds) {
    for (size_t i = 0; i < units_.size();) {
        Unit& unit = units_[i];
        if (is_there_[i]) {
            ++i;
            continue;
        }
        if (unit.left < 0) unit.left = time_to_begin_falling;
        unit.left -= seconds;
        if (unit.left > 0) {
            ++i;
            continue;
        }
        // The last one takes its place.
        places_.erase(unit.smid);
        if (i + 1 < units_.size()) {
            unit = units_.back();
            is_there_[i] = is_there_.back();
            places_[unit.smid] = i;
        }
        units_.pop_back();
        is_there_.pop_back();
    }
}

void BattleUnits::Draw(const StageFrame& frame) {
    UnitFigures& figures = UnitFigures::Instance();
    for (Unit& unit : units_) {
        unit.clip_seconds += frame.seconds * unit.clip_speed;
        // Those who walk together don't march in step.
        const float shift = unit.clip == Clip::Move ? static_cast<float>(unit.smid % 7) * 0.11f : 0;
        figures.Show({.figure = unit.figure,
                      .place = unit.place,
                      .forward = unit.forward,
                      .size = unit.size,
                      .shadow_size = unit.shadow_size,
                      .clip = unit.clip,
                      .seconds = unit.clip_seconds + shift,
                      .is_black = unit.is_black,
                      .is_somebody = unit.type != EnemyType::NORMAL});
    }
}

}  // namespace game

INSTANCE(game::BattleUnits)
