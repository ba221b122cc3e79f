#include "ui/battle/units/unit_rules.h"

#include <algorithm>
#include <cmath>

#include "app/tutorials/tutorial_manager.h"
#include "battle/combat/heroes/pet_manager.h"
#include "battle/combat/soldiers/pvp_soldier_system.h"
#include "battle/combat/soldiers/summon_solider_system.h"
#include "battle/loop/battle_user_db_manager.h"
#include "battle/modes/pvp_waves.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/battle_define.h"
#include "config/managers/heroes/pet_config_manager.h"
#include "config/managers/lobby/player_config_manager.h"
#include "config/records/pets.h"
#include "engine/core/text.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/units/unit_figures.h"

namespace game {

using engine::Fixed;
using engine::Vec3;

namespace {

constexpr float most_ahead = 4;  // lengths of the battle
constexpr Vec3 towards_player = {0, 0, -1};
// Which part of a gap a unit closes in a frame, at 60 frames a second.
constexpr float closing_a_frame =
    static_cast<float>(BATTLE_DEFINE::FRAME_RATE) / static_cast<float>(BATTLE_DEFINE::MAX_FRAME_DELAY);

void Face(Vec3 direction, Unit& unit) {
    direction.y = 0;
    if (Dot(direction, direction) > 1e-8f) unit.forward = Normalized(direction);
}
// Moves the unit, and turns it in the direction of its way. A unit that stands keeps its direction.
void MoveTo(Vec3 place, Unit& unit) {
    Face(place - unit.place, unit);
    unit.place = place;
}

// ---- along the way, a little behind or ahead of the battle, which counts in ticks

Vec3 OnTheWay(const BattleField& field, const Unit& unit) {
    const bool in_loop = unit.is_in_loop && unit.loop_length > 0;
    const float walked = in_loop ? std::fmod(unit.walked - unit.once_length, unit.loop_length)
                                 : std::min(unit.walked, unit.once_length);
    const auto centimetres = static_cast<int32_t>(walked * 100);
    return field.ToWorld(
        field.Map().paths.GetPathPoints(in_loop ? unit.loop_path : unit.once_path, Fixed(centimetres) / 100));
}

void WalkAlong(const UnitStep& step, const SoliderData& soldier, Unit& unit) {
    const float speed = soldier.move_speed->ToFloat();
    if (speed <= 0) return;
    if (step.is_exact) {
        unit.walked = soldier.dist->ToFloat();
        unit.is_in_loop = soldier.is_loop_move;
        return MoveTo(Lerp(unit.place, OnTheWay(step.field, unit), step.closing), unit);
    }
    // Speeds are hundredths of a length per second. The figure walks a little slower, so that it seldom has
    // to wait for the battle.
    const float way = speed * step.game_speed * step.seconds * 0.008f;
    const float ahead = unit.walked + way - soldier.dist->ToFloat();
    if (ahead <= most_ahead && !soldier.is_force_use_logic_pos) {
        unit.walked += ahead < 0 ? way * (2 - ahead / 5) : way;
        unit.is_in_loop = soldier.is_loop_move;
    }
    MoveTo(Lerp(unit.place, OnTheWay(step.field, unit), step.closing), unit);
}

// ---- straight to where the battle has it

bool FollowPlace(const UnitStep& step, Unit& unit) {
    const UnitTransform* transform =
        ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(unit.smid);
    if (!transform) return false;
    unit.place = Lerp(unit.place, step.field.ToWorld(transform->Position.Get()), step.closing);
    Face(step.field.ToWorld(transform->Forward.Get()), unit);
    return true;
}

// ---- moves that take their time, where two sides fight

void Jump(const UnitStep& step, const PVPSoliderData& soldier, Unit& unit) {
    const Vec3 end = step.field.ToWorld(soldier.jump_end.Get());
    MoveTo(Lerp(unit.place, Vec3(end.x, unit.place.y, end.z), step.closing), unit);
}
// Goes on with a jump, and returns which part of its time has passed.
float GoOn(const PVPSoliderData& soldier, float seconds, Unit& unit) {
    const float whole = soldier.jump_time->ToFloat();
    unit.moved = std::min(unit.moved + seconds, whole);
    return whole > 0 ? unit.moved / whole : 1;
}
void Drop(const UnitStep& step, const PVPSoliderData& soldier, Unit& unit) {
    // The fall is shown faster than the battle counts it.
    const float part = GoOn(soldier, step.seconds * 60 * closing_a_frame, unit);
    unit.place =
        Lerp(step.field.ToWorld(soldier.jump_start.Get()), step.field.ToWorld(soldier.jump_end.Get()), part);
    Face(step.field.ToWorld(soldier.drop_dir.Get()), unit);
}
void LookAtFoe(const UnitStep& step, const PVPSoliderData& soldier, Unit& unit) {
    Face(step.field.ToWorld(soldier.jump_start.Get()) - unit.place, unit);
}
void Grow(const UnitStep& step, const PVPSoliderData& soldier, Unit& unit) {
    const UnitTransform* transform =
        ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(unit.smid);
    const float now = transform ? transform->Scale->x.ToFloat() : 0;
    const float part = GoOn(soldier, step.seconds, unit);
    if (now > 0) {
        const float target = unit.usual_size * soldier.jump_end->x.ToFloat() / now;
        unit.size = engine::Lerp(unit.size, target, part);
    }
    LookAtFoe(step, soldier, unit);
}
void Cross(const UnitStep& step, const PVPSoliderData& soldier, Unit& unit) {
    const float part = GoOn(soldier, step.seconds, unit);
    MoveTo(
        Lerp(step.field.ToWorld(soldier.jump_start.Get()), step.field.ToWorld(soldier.jump_end.Get()), part),
        unit);
}

// By SOLIDER_GRAPH_STATE_...; the first one is walking, which has no function of its own.
constexpr void (*moves[])(const UnitStep& step, const PVPSoliderData& soldier, Unit& unit) = {
    nullptr, Jump, Drop, LookAtFoe, Grow, Cross};
static_assert(moves[ECSDataManager::SOLIDER_GRAPH_STATE_MOVE] == nullptr);
static_assert(moves[ECSDataManager::SOLIDER_GRAPH_STATE_START_TO_END] == Cross);

void MoveEnemy(const UnitStep& step, Unit& unit) {
    if (unit.is_thing) return;
    const SoliderData* soldier = step.soldiers->FindData(unit.smid);
    if (!soldier) return;
    const auto state = static_cast<size_t>(soldier->graph_state.Get());
    if (state == ECSDataManager::SOLIDER_GRAPH_STATE_MOVE) {
        unit.moved = 0;
        const bool has_way = unit.once_length > 0 || unit.loop_length > 0;
        if (has_way) {
            WalkAlong(step, *soldier, unit);
        } else {
            FollowPlace(step, unit);
        }
        return;
    }
    const PVPSoliderData* fighter = PVPSoldierSystem::Instance().soldier_data_list.TryGetRefValue(unit.smid);
    if (fighter && state < std::size(moves)) {
        moves[state](step, *fighter, unit);
    } else if (state == ECSDataManager::SOLIDER_GRAPH_STATE_ATTACK_SUMMON) {
        Face(step.field.ToWorld(soldier->drop_dir.Get()) - unit.place, unit);
    }
}

// ---- who it is

// Whether this type is the soul of a pet, which fights for the owner and looks like the pet.
bool IsPetSoul(int32_t type) {
    return type == EnemyType::PVP_CHARGE_BOSS_BASE || type == EnemyType::PVP_CHARGE_BOSS_ATTAKC;
}
// The player whose pet that is. Who has charged a soul sends it to his opponent, to whom it belongs then.
int32_t ChargerOf(const EnemyConfigComponent& soul) {
    const auto* duel = dynamic_cast<const DuelWaves*>(
        WaveMaker::Of(BattleUserDBManager::Instance().userDB.current_game_mode));
    const int32_t opponent = duel && soul.enemy_type() == EnemyType::PVP_CHARGE_BOSS_ATTAKC
                                 ? duel->GetEnemyPlayerSessionID(soul.owner_smid)
                                 : 0;
    return opponent != 0 ? opponent : soul.owner_smid;
}
int FindPetOf(int32_t session_id) {
    const engine::Shared<BasicPet> pet = PetManager::Instance().GetPet(session_id);
    const PetDataVO* row = pet ? pet->petConfigData : nullptr;
    if (!row) row = PetConfigManager::Instance().GetPet(PlayerConfigManager::Instance().GetDefaultPetId());
    return UnitFigures::Instance().Find(engine::Concat("pet/", row ? row->prefab : std::string()));
}

// Fills in a new unit; false for units that aren't seen.
bool MeetUnit(const UnitStep& step, Unit& unit, const EnemyConfigComponent* enemy) {
    const ECSDataManager& tables = ECSDataManager::Instance();
    const UnitLook* look = tables.unitLookDict.TryGetRefValue(unit.smid);
    const UnitTransform* transform = tables.unitTransformDataDict.TryGetRefValue(unit.smid);
    const bool is_soul = enemy && IsPetSoul(enemy->enemy_type());
    const bool is_thing = enemy && enemy->enemy_type() == EnemyType::VIRTUAL_ENEMY;
    if (!transform || (!look && !is_soul && !is_thing)) return false;
    if (look) {
        unit.figure = UnitFigures::Instance().Find(look->prefab_key);
        unit.size = look->scale;
        unit.shadow_size = look->shadow_scale;
        unit.is_black = look->is_black;
    } else if (is_thing) {
        unit.figure = UnitFigures::Instance().Find(engine::Concat("thing/", enemy->config->config_id));
        unit.is_thing = true;
    } else {
        unit.figure = FindPetOf(ChargerOf(*enemy));
        unit.size = unit.shadow_size = transform->Scale->x.ToFloat();
        unit.is_soul = true;
    }
    unit.usual_size = unit.size;
    unit.place = step.field.ToWorld(transform->Position.Get());
    Face(unit.is_thing ? towards_player : step.field.ToWorld(transform->Forward.Get()), unit);
    return true;
}

Clip ClipOf(const SoldierSystem& soldiers, const SoliderData& soldier) {
    if (soldier.is_dizzy) return Clip::Dizzy;
    const std::optional<SoliderData::State> state = soldiers.StateOf(soldier);
    if (!state) return soldier.move_speed.Get() > 0 ? Clip::Move : Clip::Idle;
    switch (*state) {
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

bool MeetEnemy(const UnitStep& step, Unit& unit) {
    const SoliderData* soldier = step.soldiers->FindData(unit.smid);
    const EnemyConfigComponent* config =
        ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(unit.smid);
    if (!soldier || !config || !MeetUnit(step, unit, config)) return false;
    unit.is_enemy = true;
    unit.type = config->enemy_type();
    const MapPaths& paths = step.field.Map().paths;
    unit.once_path = config->once_paths_config_id;
    unit.loop_path = config->loop_paths_config_id;
    unit.once_length = paths.GetWalkLength(unit.once_path).ToFloat();
    unit.loop_length = paths.GetWalkLength(unit.loop_path).ToFloat();
    unit.walked = soldier->dist->ToFloat();
    unit.is_in_loop = soldier->is_loop_move;
    unit.clip = ClipOf(*step.soldiers, *soldier);
    return true;
}

bool MeetSummon(const UnitStep& step, Unit& unit) {
    const SummonSoliderData* soldier =
        ECSDataManager::Instance().summonSoliderDataDict.TryGetRefValue(unit.smid);
    if (!soldier || !MeetUnit(step, unit, nullptr)) return false;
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
    {[](const UnitStep& step) {
         return step.soldiers ? step.soldiers->GetAllSoilder() : tolvi::FixedArray<int32_t>();
     },
     MeetEnemy, MoveEnemy, enemy_clips},
    {[](const UnitStep&) { return SummonSoliderSystem::Instance().GetSummonSolidList(); }, MeetSummon,
     [](const UnitStep& step, Unit& unit) { FollowPlace(step, unit); }, summon_clips},
};

}  // namespace

std::span<const UnitRules> AllUnitRules() {
    return rules;
}

UnitStep BeginUnitStep(float seconds) {
    const BattleUserDBManager& battle = BattleUserDBManager::Instance();
    const float speed = battle.game_speed->ToFloat();
    return {.field = BattleField::Instance(),
            .soldiers = SoldierSystem::Of(battle.userDB.current_game_mode),
            .seconds = seconds,
            .game_speed = speed > 0 ? speed : 1,
            .closing = 1 - std::pow(1 - closing_a_frame, seconds * 60),
            .is_exact = TutorialManager::Instance().isRuning()};
}

void PutInPlace(const UnitStep& step, Unit& unit) {
    const SoliderData* soldier = step.soldiers ? step.soldiers->FindData(unit.smid) : nullptr;
    if (!soldier) return;
    unit.walked = soldier->dist->ToFloat();
    unit.is_in_loop = soldier->is_loop_move;
    if (unit.once_length > 0 || unit.loop_length > 0) unit.place = OnTheWay(step.field, unit);
}

}  // namespace game
