#include "battle/combat/soldiers/gve_soldier_system.h"

#include <algorithm>

#include "battle/combat/attack/attack_commond_system.h"
#include "battle/combat/attack/enemy_attack_commond_system.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/physics/mutlt_phyics_manager.h"
#include "battle/combat/soldiers/soldier_farewell.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/mode_rows.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/battle_data.h"
#include "battle/modes/wave_events.h"
#include "battle/modes/wave_maker.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/core/guard.h"

namespace game {

using engine::Fixed;
using State = SoliderData::State;
using Animation = SoliderData::Animation;

namespace {

constexpr int32_t strike_frame = 15;  // after the attack has begun
constexpr int32_t attack_frames = 30;
constexpr int32_t limited_boss_farewell = 60;  // frames that its health stays on the screen

// A buff in percent as a part of one; 0 without it.
Fixed PartOf(int32_t smid, TriggerBuffType type) {
    Fixed percent;
    BuffManagerV2::Instance().GetBuffValue(smid, type, percent);
    return percent / 100;
}
bool Has(int32_t smid, TriggerBuffType type) {
    Fixed value;
    return BuffManagerV2::Instance().GetBuffValue(smid, type, value);
}

void ShowAnimation(int32_t smid, Animation animation, float time) {
    Show(EVENT_DEFINE::ECS_SOLDIER_PLAY_ANIMATION, smid, static_cast<int32_t>(animation), time);
}

}  // namespace

void GVESoldierSystem::Init(const BattleStart& start) {
    Clear();
    SoldierSystem::Init(start);
    EVENT_DEFINE::KILL_ALL_ENEMY.Listen(engine::Bind<&GVESoldierSystem::KillAlllEnemy>(this));
}

void GVESoldierSystem::Clear() {
    EVENT_DEFINE::KILL_ALL_ENEMY.Ignore(engine::Bind<&GVESoldierSystem::KillAlllEnemy>(this));
    SoldierSystem::Clear();
    soldier_data_list.Clear();
    commonds.Clear();
    blue_alive_ = 0;
    red_alive_ = 0;
    final_boss_dead_count_ = 0;
    gold_bosses.Clear();
}

void GVESoldierSystem::FrameUpdate() {
    if (!init_finish()) return;
    BeginFrame();
    blue_counted_ = 0;
    red_counted_ = 0;
    for (const int32_t smid : GetAllSoilder()) {
        engine::Guard("enemy", [&] { UpdateSoldier(smid); });
    }
    commonds.FrameUpdate();
    RemoveDead();
    gold_bosses.FrameUpdate();
    if (blue_counted_ != blue_alive_ || red_counted_ != red_alive_) {
        EVENT_DEFINE::UPDATE_ENEMY_COUNT.Raise(blue_counted_, red_counted_);
    }
    blue_alive_ = blue_counted_;
    red_alive_ = red_counted_;
    for (const auto& [owner, count] : player_enemey_count_) {
        PlayerInGameVO* player = count > 0 ? PlayerInGameManager::GetPlayer(owner) : nullptr;
        if (player) player->enemy_count = count;
    }
}

void GVESoldierSystem::UpdateSoldier(int32_t smid) {
    const ECSDataManager& units = ECSDataManager::Instance();
    GVESoliderData* soldier = soldier_data_list.TryGetRefValue(smid);
    const HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(smid);
    const EnemyConfigComponent* config = units.soliderConfigDataDict.TryGetRefValue(smid);
    UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(smid);
    if (!soldier || !health || !config || !transform) return;

    ++player_enemey_count_[config->owner_smid];
    if (config->group & EnemyConfigComponent::BLUE_GROUP) blue_counted_ += config->pop;
    if (config->group & EnemyConfigComponent::RED_GROUP) red_counted_ += config->pop;

    const bool has_arrived = soldier->is_loop_move && config->loop_paths_config_id == -1;
    if (has_arrived || soldier->destory_time == TimeUtils::GetCurrentTimeIndex()) {
        return Die(*soldier, *config, SOLDIER_DEAD_TYPE_PATHEND);
    }
    if (health->hp <= 0) return Die(*soldier, *config, SOLDIER_DEAD_TYPE_HP);

    UpdateStatus(smid, *soldier, *config);
    Act(*soldier, *config, *transform);
    for (const bool is_blue : {true, false}) {
        const uint8_t side = is_blue ? EnemyConfigComponent::BLUE_GROUP : EnemyConfigComponent::RED_GROUP;
        if (config->group & side) {
            MutltPhyicsManager::Instance().MoveAndCheck(smid, is_blue, transform->Position2D());
        }
    }
}

void GVESoldierSystem::UpdateStatus(int32_t smid, GVESoliderData& soldier,
                                    const EnemyConfigComponent& config) {
    const bool is_immune = Has(smid, TriggerBuffType::immune_control);
    Fixed slow = is_immune
                     ? Fixed()
                     : std::clamp<Fixed>(PartOf(smid, TriggerBuffType::slow_move_speed), 0, Fixed::Of("0.9"));
    const Fixed resist = Has(smid, TriggerBuffType::slow_move_speed_resist)
                             ? std::clamp<Fixed>(PartOf(smid, TriggerBuffType::slow_move_speed_resist), 0, 1)
                             : Fixed(1);
    Fixed faster = std::max<Fixed>(0, PartOf(smid, TriggerBuffType::add_move_speed));
    bool is_stunned = !is_immune && Has(smid, TriggerBuffType::dizzy);
    if (Has(smid, TriggerBuffType::immune_any_control)) {
        faster = 0;
        slow = 0;
        is_stunned = false;
    }
    soldier.add_speed_value = faster;
    soldier.slow_speed_value = slow * resist;

    // Whoever was stunned for long enough cannot be stunned for a while.
    if (soldier.is_resist_control) {
        is_stunned = false;
        if (--soldier.be_control_time <= 0) {
            soldier.be_control_time = 0;
            soldier.is_resist_control = false;
        }
    } else if (is_stunned) {
        soldier.be_control_time += ((1 - slow) * 100).ToInt();
        if (soldier.be_control_time / 100 >= config.config->control_protect_time) {
            soldier.is_resist_control = true;
            soldier.be_control_time = config.config->resist_c_time;
        }
    }
    soldier.is_dizzy = is_stunned;
}

void GVESoldierSystem::Act(GVESoliderData& soldier, const EnemyConfigComponent& config,
                           UnitTransform& transform) {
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
                Walk(soldier, config, transform);
            }
            break;
        case State::DIZZY:
            if (!soldier.is_dizzy) SetState(soldier, State::IDLE, true);
            break;
        case State::ATTACK: {
            const int32_t frames = TimeUtils::GetCurrentTimeIndex() - soldier.start_attack_frame;
            if (frames == strike_frame && has_opponent) {
                const AttackCommond& hit = AttackCommondSystem::Instance().CreateAttackCommond(
                    {.target_smid = *opponent,
                     .damage = config.damage_summon,
                     .type_value =
                         AttackCommondUtils::ACTION_TYPE::NORMAL | AttackCommondUtils::TYPE::REAL_DAMAGE,
                     .attacker_session_id = config.owner_smid,
                     .hero_smid = soldier.smid});
                EnemyAttackCommondSystem::Instance().DoAttack(hit.bucket_id);
            }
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

void GVESoldierSystem::Walk(GVESoliderData& soldier, const EnemyConfigComponent& config,
                            UnitTransform& transform) {
    soldier.is_force_use_logic_pos = false;
    soldier.graph_state = ECSDataManager::SOLIDER_GRAPH_STATE_MOVE;
    const Fixed factor = 1 - soldier.slow_speed_value.Get() + soldier.add_speed_value.Get();
    const Fixed speed = Fixed(config.config->move_speed) * factor;
    const Fixed dist = soldier.dist + speed * TimeUtils::dt * Fixed::Of("0.01");

    const MapPaths& paths = Paths();
    const int32_t once = config.once_paths_config_id;
    const Fixed once_length = paths.GetWalkLength(once);
    if (soldier.is_loop_move) {
        const Fixed length = paths.GetWalkLength(config.loop_paths_config_id);
        // Without a length there is nothing to walk along: it stays where it is.
        if (length != 0) {
            transform.Position =
                paths.GetPathPoints(config.loop_paths_config_id, (dist - once_length) % length);
        }
    } else {
        transform.Position = paths.GetPathPoints(once, std::min(dist, once_length));
        soldier.is_loop_move = dist >= once_length;
    }
    soldier.move_speed = speed;
    soldier.dist = dist;
    soldier.speed_precent = factor;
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

void GVESoldierSystem::Die(GVESoliderData& soldier, const EnemyConfigComponent& config, int32_t dead_type) {
    soldier.is_will_remove_dead = true;
    remove_solider_list_.try_emplace(soldier.smid, DeadSoldier{config.group, dead_type});
}

void GVESoldierSystem::RemoveDead() {
    const ECSDataManager& units = ECSDataManager::Instance();
    for (const auto& [smid, dead] : remove_solider_list_) {
        // They stay valid to the end of the tick, also when the enemy has left the tables.
        const GVESoliderData* soldier = soldier_data_list.TryGetRefValue(smid);
        const EnemyConfigComponent* config = units.soliderConfigDataDict.TryGetRefValue(smid);
        const UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(smid);
        engine::Guard("dead enemy", [&, id = smid, type = dead.dead_type] {
            if (soldier && config && soldier->add_to_revive) AddToRevive(*soldier, *config);
            OnEnemyDead(id, type);
        });
        TriggerGameManager::Instance().RemoveSourceDB(smid);
        soldier_data_list.TryRemove(smid);
        ECSDataManager::Instance().ClearData(smid);
        EVENT_DEFINE::REMOVE_GRAPH_ID.Queue(smid);
        if (dead.group & EnemyConfigComponent::BLUE_GROUP)
            MutltPhyicsManager::Instance().RemoveBody(smid, true);
        if (dead.group & EnemyConfigComponent::RED_GROUP)
            MutltPhyicsManager::Instance().RemoveBody(smid, false);
        if (config && transform) {
            ShowFarewell(*config, transform->Position, dead.dead_type == SOLDIER_DEAD_TYPE_PATHEND);
        }
    }
    ForgetDead();
}

void GVESoldierSystem::OnEnemyDead(int32_t smid, int32_t dead_type) {
    const EnemyConfigComponent* config =
        ECSDataManager::Instance().soliderConfigDataDict.TryGetRefValue(smid);
    if (!config) return;
    if (config->enemy_type() == EnemyType::LIMITED_TIME_BOSS) {
        DelayFrameManager::Instance().AddAction(
            TimeUtils::GetCurrentTimeIndex() + limited_boss_farewell,
            [smid] { Show(EVENT_DEFINE::HIDE_LIMITET_TIME_BOSS_HP, smid); });
    }
    if (const BattleParts* mode = FindBattleParts(start_.game_mode)) {
        mode->enemy_dead(*this, *config, dead_type);
    }
}

bool GVESoldierSystem::IsLastBoss() {
    const WaveMaker* waves = WaveMaker::Of(start_.game_mode);
    return ++final_boss_dead_count_ >= (waves ? waves->GetFinalBossCount() : 0);
}

void GVESoldierSystem::Win() {
    if (BattleData* rules = BattleData::Of(start_.game_mode)) rules->Gameover(true);
}

void GVESoldierSystem::BeginScoring() {
    constexpr int32_t pause = 30;  // frames
    WaveMaker* waves = WaveMaker::Of(start_.game_mode);
    if (!waves || !waves->CanScoreModel() || waves->IsInFinalDamageState()) return;
    KillAlllEnemy();
    waves->SetInFinalDamageState();
    DelayFrameManager::Instance().AddAction(TimeUtils::GetCurrentTimeIndex() + pause,
                                            [waves] { waves->DoMakeBattleLastEnemy(); });
}

void GVESoldierSystem::AddTo(StateDigest& digest) const {
    SoldierSystem::AddTo(digest);
    commonds.AddTo(digest);
    digest.Add(final_boss_dead_count_);
    const ECSDataManager& units = ECSDataManager::Instance();
    for (const int32_t smid : GetAllSoilder()) {
        const GVESoliderData* soldier = soldier_data_list.TryGetRefValue(smid);
        const HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(smid);
        const UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(smid);
        if (!soldier || !health || !transform) continue;
        digest.AddAll(smid, soldier->state, soldier->dist, soldier->is_loop_move, soldier->be_control_time,
                      soldier->start_attack_frame, soldier->add_to_revive, health->hp, health->shield,
                      health->armor, transform->Position);
    }
}

}  // namespace game

INSTANCE(game::GVESoldierSystem)
