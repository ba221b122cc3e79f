#include "ui/battle/skills/skill_aim.h"

#include <limits>

#include "app/services/setting_manager.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/commands/hand_cast_commands.h"
#include "battle/players/player_in_game_vo.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "ui/battle/effects/battle_effects.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/field/camera_events.h"
#include "ui/battle/field/placing_view.h"
#include "ui/battle/field/range_markers.h"
#include "ui/battle/hud/battle_board.h"
#include "ui/battle/hud/own_player.h"
#include "ui/battle/skills/hero_skill_slot.h"
#include "ui/battle/to_fixed.h"
#include "ui/battle/units/battle_units.h"

namespace game {

using engine::Vec3;

namespace {

enum class Correction : uint8_t {
    Inside,  // a place too far away is moved into reach
    AtEdge,  // only the direction counts
};

// Rows by the range_type of skills.
struct AimRow {
    SkillAim::Target target;
    RangeMarker marker;
    Correction correction;
    bool moves_camera;
};
constexpr AimRow rows[] = {
    {SkillAim::Target::Ground, RangeMarker::SkillAtPoint, Correction::Inside, true},
    {SkillAim::Target::Ground, RangeMarker::SkillLine, Correction::AtEdge, true},
    {SkillAim::Target::Ground, RangeMarker::SkillSector, Correction::AtEdge, true},
    {SkillAim::Target::Ground, RangeMarker::SkillAroundHero, Correction::AtEdge, false},
    {SkillAim::Target::Hero, RangeMarker::SkillAtPoint, Correction::Inside, true},
    {SkillAim::Target::None, RangeMarker::SkillAroundHero, Correction::Inside, false},
    {SkillAim::Target::FreePad, RangeMarker::SkillAtPoint, Correction::Inside, true},
};
constexpr RangeMarker markers[] = {RangeMarker::SkillReach, RangeMarker::SkillAtPoint, RangeMarker::SkillLine,
                                   RangeMarker::SkillSector, RangeMarker::SkillAroundHero};

const SkillDataVO* SkillOf(const BasicHero& hero) {
    return HeroConfigManager::Instance().GetSkillDataVOByID(hero.GetSkillID());
}

const AimRow& RowOf(const BasicHero& hero) {
    constexpr const AimRow& without_aim = rows[5];
    const auto type = static_cast<size_t>(FieldOr(SkillOf(hero), &SkillDataVO::range_type, -1));
    return type < std::size(rows) ? rows[type] : without_aim;
}

// The range of a hero's skill around him. Without a range, everything is in reach.
struct Reach {
    explicit Reach(const BasicHero& hero)
        : from(BattleField::Instance().ToWorld(hero.hero_pos.Get())),
          range(BattleField::Instance().ToWorld(hero.skill_range())),
          is_everywhere(hero.skill_range() <= 0) {}

    bool Has(Vec3 place) const {
        return is_everywhere || Distance(from, {place.x, from.y, place.z}) <= range;
    }
    Vec3 Correct(Vec3 point, Correction correction) const {
        if (is_everywhere || (correction == Correction::Inside && Has(point))) return point;
        return from + engine::Normalized({point.x - from.x, 0, point.z - from.z}) * range;
    }

    Vec3 from;
    float range;
    bool is_everywhere;
};

bool Takes(const BasicHero& hero, const BattleField::Pad& pad) {
    const PlayerInGameVO* me = OwnPlayer::Vo();
    if (!me || pad.is_blue_team != hero.is_blue_team || !Reach(hero).Has(pad.place)) return false;
    const bool is_free = !me->heroInBattleDitaiIndex.ContainsKey(pad.index);
    return RowOf(hero).target == SkillAim::Target::FreePad ? is_free : !is_free;
}

// A skill for a hero can be dropped on his figure as well as on his pad.
const BattleField::Pad* PadAt(const BasicHero& hero, const BoardPoint& point) {
    return RowOf(hero).target == SkillAim::Target::Hero && point.hero_pad ? point.hero_pad : point.pad;
}

D2D_CommondVO CastAt(const BasicHero& hero, Vec3 place) {
    const engine::FixedVec3 at = BattleField::Instance().ToBattle(place);
    const int32_t x = Hundredths(at.x), z = Hundredths(at.z);
    // For the battle 0, 0 means the last place, so the origin itself is moved by a hundredth.
    const int32_t off_origin = x == 0 && z == 0 ? 1 : 0;
    return command::hand_use_skill(hero.SMID(), x + off_origin, 0, z);
}

D2D_CommondVO CastOn(const BasicHero& hero, const BattleField::Pad& pad) {
    return command::hand_use_skill_to_hero(hero.SMID(), pad.index);
}

// The nearest of these items; null when all are out of reach.
template <class Item, class Allowed>
const Item* Nearest(std::span<const Item> items, Vec3 from, const Allowed& allowed) {
    const Item* nearest = nullptr;
    float distance = std::numeric_limits<float>::max();
    for (const Item& item : items) {
        const float to_item = Distance(item.place, from);
        if (to_item >= distance || !allowed(item)) continue;
        distance = to_item;
        nearest = &item;
    }
    return nearest;
}

// Lights the heroes or pads that can be its target.
void LightTargets(const BasicHero& hero) {
    const SkillAim::Target target = RowOf(hero).target;
    std::vector<Vec3> places;
    for (const BattleField::Pad& pad : BattleField::Instance().Pads()) {
        if ((target == SkillAim::Target::Hero || target == SkillAim::Target::FreePad) && Takes(hero, pad))
            places.push_back(pad.place);
    }
    PlacingView::Instance().LightPads(std::move(places));
}

}  // namespace

SkillAim::Target SkillAim::TargetOf(const BasicHero& hero) {
    return RowOf(hero).target;
}

std::optional<D2D_CommondVO> SkillAim::At(const BasicHero& hero, const BoardPoint& point) {
    const AimRow& row = RowOf(hero);
    if (!point.ground || point.widget || row.target == Target::None) return {};
    if (row.target == Target::Ground) return CastAt(hero, Reach(hero).Correct(*point.ground, row.correction));
    const BattleField::Pad* pad = PadAt(hero, point);
    return pad && Takes(hero, *pad) ? std::optional(CastOn(hero, *pad)) : std::nullopt;
}

bool SkillAim::Cast(const BasicHero& hero, const BoardPoint& point) {
    const std::optional<D2D_CommondVO> command = At(hero, point);
    if (!command || !SendCommand(*command)) return false;
    if (const BattleField::Pad* pad = TargetOf(hero) == Target::Hero ? PadAt(hero, point) : nullptr)
        BattleEffects::Instance().Play(
            {.address = "fx/skill/holy.prefab", .place = pad->place, .seconds = 0.8f, .size = 1.3f});
    return true;
}

bool SkillAim::IsAimed(const BasicHero& hero) {
    return hero.hero_original_id != HeroSkillSlot::who_counts && RowOf(hero).target != Target::None;
}

std::optional<D2D_CommondVO> SkillAim::ByItself(const BasicHero& hero) {
    if (!IsAimed(hero)) return command::hand_use_skill(hero.SMID(), 1, 0, 1);
    if (TargetOf(hero) != Target::Ground) return {};
    if (hero.record_hand_skill_target_pos.Get() != engine::FixedVec3())
        return command::hand_use_skill(hero.SMID(), 0, 0, 0);
    const Reach reach(hero);
    const Unit* enemy = Nearest(BattleUnits::Instance().All(), reach.from, [&](const Unit& unit) {
        return unit.is_enemy && unit.clip != Clip::Death && reach.Has(unit.place);
    });
    return enemy ? std::optional(CastAt(hero, enemy->place)) : std::nullopt;
}

void SkillAim::Show(const BasicHero& hero, const BoardPoint& point) {
    const AimRow& row = RowOf(hero);
    const SkillDataVO* skill = SkillOf(hero);
    const Reach reach(hero);
    RangeMarkers& field = RangeMarkers::Instance();
    LightTargets(hero);
    if (row.marker != RangeMarker::SkillAroundHero && !reach.is_everywhere)
        field.Show(RangeMarker::SkillReach, {.place = reach.from, .range = reach.range});
    if (!point.ground || !skill) return field.Hide(row.marker);

    const auto size = [&](size_t argument) {
        return BattleField::Instance().ToWorld(ItemAt(skill->args, static_cast<int32_t>(argument)));
    };
    const Vec3 aimed = reach.Correct(*point.ground, row.correction);
    MarkedRange marked = {.place = reach.from,
                          .range = reach.range,
                          .towards = aimed,
                          .is_allowed = At(hero, point).has_value()};
    switch (row.marker) {
        case RangeMarker::SkillAtPoint:
            marked.place = aimed;
            marked.range = size(0);
            break;
        case RangeMarker::SkillLine:
            marked.range = size(0);
            marked.width = size(1);
            break;
        case RangeMarker::SkillSector:
            marked.degrees = ItemAt(skill->args, 0).ToFloat();
            marked.range = size(1);
            break;
        default:
            break;
    }
    if (row.target == Target::Hero || row.target == Target::FreePad) {
        marked.place = marked.is_allowed ? PadAt(hero, point)->place : aimed;
        marked.range = BattleField::pad_radius;
    }
    field.Show(row.marker, marked);
    if (row.moves_camera && SettingManager::Instance().Is(Option::is_camera_move))
        EVENT_DEFINE::FORCE_MOVE_CAMERA.Raise((reach.from + aimed) * 0.5f);
}

void SkillAim::Hide() {
    PlacingView::Instance().Clear();
    for (const RangeMarker marker : markers) RangeMarkers::Instance().Hide(marker);
}

}  // namespace game
