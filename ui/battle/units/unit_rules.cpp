#include "ui/battle/units/unit_rules.h"

#include <algorithm>
#include <cmath>

#include "battle/combat/soldiers/gve_soldier_system.h"
#include "battle/combat/soldiers/summon_solider_system.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/battle_define.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

using engine::Fixed;
using engine::Vec3;

namespace {

constexpr float most_ahead = 4;     // lengths of the battle
constexpr float least_boss = 1.9f;  // half again as large as heroes

// The part of the gap to where it should be that a unit closes in this time.
float Catching(float seconds) {
    constexpr float in_a_frame =
        static_cast<float>(BATTLE_DEFINE::FRAME_RATE) / static_cast<float>(BATTLE_DEFINE::MAX_FRAME_DELAY);
    return 1 - std::pow(1 - in_a_frame, seconds * 60);
}

// Turns towards where it goes; one that stands keeps facing as it did.
void MoveTo(Vec3 place, Unit& unit) {
    const Vec3 step = {place.x - unit.place.x, 0, place.z - unit.place.z};
    if (Dot(step, step) > 1e-8f) unit.forward = Normalized(step);
    unit.place = place;
}

// ---- along the way, a little behind or ahead of the battle, which counts in ticks

Vec3 OnTheWay(const BattleField& field, const Unit& unit) {
    const MapPaths& paths = field.Map().paths;
    const float once = paths.GetWalkLength(unit.once_path).ToFloat();
    const float loop = paths.GetWalkLength(unit.loop_path).ToFloat();
    const bool in_loop = unit.is_in_loop && loop > 0;
    const float walked = in_loop ? std::fmod(unit.walked - once, loop) : std::min(unit.walked, once);
    const auto centimetres = static_cast<int32_t>(walked * 100);
    return field.ToWorld(
        paths.GetPathPoints(in_loop ? unit.loop_path : unit.once_path, Fixed(centimetres) / 100));
}

void WalkAlong(const BattleField& field, const UnitMotion& motion, float seconds, Unit& unit) {
    if (motion.state == ECSDataManager::SOLIDER_GRAPH_STATE_ATTACK_SUMMON) {
        unit.forward = Normalized(motion.looks_at - unit.place);
        return;
    }
    if (motion.state != ECSDataManager::SOLIDER_GRAPH_STATE_MOVE || motion.speed <= 0) return;
    const float step = motion.speed * seconds * 0.008f;
    const float ahead = unit.walked + step - motion.walked;
    if (ahead <= most_ahead && !motion.is_held) {
        unit.walked += ahead < 0 ? step * (2 - ahead / 5) : step;
        unit.is_in_loop = motion.is_in_loop;
    }
    if (unit.once_path < 0 && unit.loop_path < 0) {  // straight ahead
        unit.place = Lerp(unit.place, motion.place, Catching(seconds));
        return;
    }
    MoveTo(Lerp(unit.place, OnTheWay(field, unit), Catching(seconds)), unit);
}

// ---- straight to where the battle has it

void FollowPlace(const BattleField&, const UnitMotion& motion, float seconds, Unit& unit) {
    unit.place = Lerp(unit.place, motion.place, Catching(seconds));
    if (motion.forward != Vec3()) unit.forward = motion.forward;
}

// Where a unit stands now.
bool ReadPlace(int32_t smid, UnitMotion& motion) {
    const UnitTransform* transform = ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(smid);
    if (!transform) return false;
    const BattleField& field = BattleField::Instance();
    motion.place = field.ToWorld(transform->Position.Get());
    motion.forward = Normalized(field.ToWorld(transform->Forward.Get()));
    return true;
}

bool ReadGve(int32_t smid, UnitMotion& motion) {
    const GVESoliderData* soldier = GVESoldierSystem::Instance().soldier_data_list.TryGetRefValue(smid);
    if (!soldier || !ReadPlace(smid, motion)) return false;
    const float game_speed = BattleUserDBManager::Instance().game_speed->ToFloat();
    motion.walked = soldier->dist->ToFloat();
    motion.speed = soldier->move_speed->ToFloat() * (game_speed > 0 ? game_speed : 1);
    motion.is_in_loop = soldier->is_loop_move;
    motion.is_held = soldier->is_force_use_logic_pos;
    motion.state = soldier->graph_state;
    motion.looks_at = BattleField::Instance().ToWorld(soldier->drop_dir.Get());
    return true;
}

Clip ClipOf(SoliderData::State state) {
    switch (state) {
        case SoliderData::State::MOVE:
            return Clip::Move;
        case SoliderData::State::DIZZY:
            return Clip::Dizzy;
        case SoliderData::State::ATTACK:
            return Clip::Attack;
        case SoliderData::State::ENTER:
            return Clip::Enter;
        case SoliderData::State::IDLE:
            break;
    }
    return Clip::Idle;
}

// ---- who it is

// False for those whom nobody sees.
bool MeetUnit(int32_t smid, const UnitMotion& motion, Unit& unit) {
    const UnitLook* look = ECSDataManager::Instance().unitLookDict.TryGetRefValue(smid);
    if (!look) return false;
    unit.figure = UnitFigures::Instance().Find(look->prefab_key);
    unit.size = look->scale;
    unit.shadow_size = look->shadow_scale;
    unit.is_black = look->is_black;
    unit.place = motion.place;
    if (motion.forward != Vec3()) unit.forward = motion.forward;
    return true;
}

// What enemies of all modes have in their records.
bool MeetEnemy(int32_t smid, const UnitMotion& motion, Unit& unit) {
    const EnemyConfigComponent* config =
        ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(smid);
    if (!config || !MeetUnit(smid, motion, unit)) return false;
    unit.type = config->enemy_type();
    if (EnemyType::IsBoss(unit.type)) unit.size = std::max(unit.size, least_boss);
    unit.once_path = config->once_paths_config_id;
    unit.loop_path = config->loop_paths_config_id;
    unit.walked = motion.walked;
    unit.is_in_loop = motion.is_in_loop;
    return true;
}

bool MeetGve(int32_t smid, Unit& unit) {
    UnitMotion motion;
    if (!ReadGve(smid, motion) || !MeetEnemy(smid, motion, unit)) return false;
    const GVESoliderData* soldier = GVESoldierSystem::Instance().soldier_data_list.TryGetRefValue(smid);
    unit.clip = ClipOf(soldier ? soldier->state.Get() : SoliderData::State::IDLE);
    return true;
}

bool MeetSummon(int32_t smid, Unit& unit) {
    const SummonSoliderData* soldier = ECSDataManager::Instance().summonSoliderDataDict.TryGetRefValue(smid);
    UnitMotion motion;
    if (!soldier || !ReadPlace(smid, motion) || !MeetUnit(smid, motion, unit)) return false;
    const int32_t state = soldier->state;
    unit.clip = state == SummonSoliderSystem::BIRTH    ? Clip::Enter
                : state == SummonSoliderSystem::ATTACK ? Clip::Attack
                : state == SummonSoliderSystem::MOVE   ? Clip::Move
                                                       : Clip::Idle;
    return true;
}

constexpr Clip enemy_clips[] = {Clip::Move,   Clip::Death, Clip::Idle, Clip::Dizzy, Clip::Attack,
                                Clip::Attack, Clip::Cast,  Clip::Jump, Clip::Enter};
constexpr Clip summon_clips[] = {Clip::Move, Clip::Death, Clip::Idle, Clip::Attack, Clip::Enter};

constexpr UnitRules rules[] = {
    {[] { return GVESoldierSystem::Instance().GetAllSoilder(); }, MeetGve, ReadGve, WalkAlong, enemy_clips},
    {[] { return SummonSoliderSystem::Instance().GetSummonSolidList(); }, MeetSummon, ReadPlace, FollowPlace,
     summon_clips},
};

}  // namespace

std::span<const UnitRules> AllUnitRules() {
    return rules;
}

}  // namespace game
