#include "battle/combat/soldiers/gve_soldier_system.h"

#include "battle/combat/soldiers/instantiate_ecs_manager.h"
#include "battle/combat/soldiers/soldier_farewell.h"
#include "battle/loop/mode_rows.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/base_game_data_in_battle_manager.h"
#include "battle/modes/wave_maker.h"
#include "battle/units/ecs_data_manager.h"

namespace game {

using State = SoliderData::State;
using Animation = SoliderData::Animation;

void GVESoldierSystem::Clear() {
    SoldierSystem::Clear();
    soldier_data_list.Clear();
    final_boss_dead_count_ = 0;
}

void GVESoldierSystem::AddRecord(EnemyConfigComponent& unit, const SoliderData& soldier) {
    unit.bucket_id = -1;
    soldier_data_list.TrySet(unit.smid, {soldier});
}

std::optional<int32_t> GVESoldierSystem::DeathOf(const Soldier& soldier) const {
    const bool has_arrived = soldier.data.is_loop_move && soldier.config.loop_paths_config_id == -1;
    if (has_arrived) return SOLDIER_DEAD_TYPE_PATHEND;
    if (const std::optional<int32_t> death = SoldierSystem::DeathOf(soldier)) return death;
    return soldier.health.hp <= 0 ? std::optional(SOLDIER_DEAD_TYPE_HP) : std::nullopt;
}

void GVESoldierSystem::Act(const Soldier& unit) {
    auto& soldier = static_cast<GVESoliderData&>(unit.data);
    const ECSDataManager& units = ECSDataManager::Instance();
    tolvi::Cell<int32_t>* opponent = units.soldier_look_summon.TryGetRefValue(soldier.smid);
    const bool has_opponent = opponent && *opponent != -1;
    const auto engage = [&] {
        soldier.graph_state = ECSDataManager::SOLIDER_GRAPH_STATE_ATTACK_SUMMON;
        if (const UnitTransform* place = units.unitTransformDataDict.TryGetRefValue(*opponent)) {
            soldier.drop_dir = place->Position.Get();
            SetState(soldier, State::ATTACK, false);
        } else {
            *opponent = -1;
        }
    };
    switch (soldier.state) {
        case State::IDLE:
            if (soldier.is_dizzy) {
                SetState(soldier, State::DIZZY, false);
            } else if (has_opponent) {
                engage();
            } else if (soldier.is_can_move && !soldier.is_will_remove_dead) {
                SetState(soldier, State::MOVE, false);
            }
            break;
        case State::MOVE:
            if (soldier.is_dizzy) {
                SetState(soldier, State::DIZZY, false);
            } else if (has_opponent) {
                engage();
            } else {
                Walk(soldier, unit.config, unit.transform);
            }
            break;
        case State::DIZZY:
            if (!soldier.is_dizzy) SetState(soldier, State::IDLE, true);
            break;
        case State::ATTACK: {
            const int32_t frames = TimeUtils::GetCurrentTimeIndex() - soldier.start_attack_frame;
            if (frames == strike_frame && has_opponent) Strike(unit, *opponent, unit.config.damage_summon);
            if (frames > attack_frames) {
                soldier.start_attack_frame = -1;
                SetState(soldier, State::IDLE, true);
            }
            break;
        }
        case State::ENTER:
            break;
    }
}

void GVESoldierSystem::SetState(GVESoliderData& soldier, State next_state, bool is_force) {
    if (!is_force && (soldier.state == State::DIZZY || soldier.state == State::ATTACK)) return;
    soldier.state = next_state;
    switch (next_state) {
        case State::IDLE:
            return ShowAnimation(soldier.smid, Animation::IDLE, -1);
        case State::MOVE:
            return ShowAnimation(soldier.smid, Animation::MOVE, -1);
        case State::ATTACK:
            soldier.start_attack_frame = TimeUtils::GetCurrentTimeIndex();
            return ShowAnimation(soldier.smid, Animation::ATTACK, -1);
        case State::DIZZY:
            soldier.is_force_use_logic_pos = true;
            return ShowAnimation(soldier.smid, Animation::DIZZY, 1);
        case State::ENTER:
            return;
    }
}

void GVESoldierSystem::OnEnemyDead(const EnemyConfigComponent& config, int32_t dead_type) {
    FuncSoldierAddToRevive(config);
    if (const BattleParts* mode = FindBattleParts(start_.game_mode)) {
        mode->enemy_dead(*this, config, dead_type);
    }
}

bool GVESoldierSystem::IsLastBoss() {
    const WaveMaker* waves = WaveMaker::Of(start_.game_mode);
    return ++final_boss_dead_count_ >= (waves ? waves->GetFinalBossCount() : 0);
}

void GVESoldierSystem::Win() {
    if (BaseGameDataInBattleManager* rules = BaseGameDataInBattleManager::Of(start_.game_mode))
        rules->Gameover(true);
}

void GVESoldierSystem::BeginScoring() {
    WaveMaker* waves = WaveMaker::Of(start_.game_mode);
    if (waves && waves->BeginFinalDamage()) KillAlllEnemy();
}

int32_t GVESoldierSystem::MakeOfWave(const EnemySpawn& spawn) {
    return InstantiateEcsManager::Instance().InstantiateGVEEnemy(spawn);
}

int32_t GVESoldierSystem::MakeOnTheWay(const EnemySpawn& spawn) {
    return InstantiateEcsManager::Instance().InstantiateGVEReviveEnemy(spawn);
}

void GVESoldierSystem::AddTo(StateDigest& digest) const {
    SoldierSystem::AddTo(digest);
    digest.Add(final_boss_dead_count_);
    for (const int32_t smid : GetAllSoilder()) {
        const GVESoliderData* soldier = soldier_data_list.TryGetRefValue(smid);
        if (soldier) digest.AddAll(soldier->state, soldier->start_attack_frame);
    }
}

}  // namespace game

INSTANCE(game::GVESoldierSystem)
