#include "battle/combat/soldiers/soldier_system.h"

#include <algorithm>
#include <utility>

#include "battle/combat/attack/attack_commond_system.h"
#include "battle/combat/attack/enemy_attack_commond_system.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/physics/mutlt_phyics_manager.h"
#include "battle/combat/soldiers/soldier_farewell.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/battle_events.h"
#include "battle/loop/delay_frame_manager.h"
#include "battle/loop/mode_family.h"
#include "battle/loop/mode_rows.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/modes/wave_events.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/triggers/trigger_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "engine/core/guard.h"

namespace game {

using engine::Fixed;

namespace {

constexpr int32_t limited_boss_farewell = 60;  // frames that its health stays on the screen

// A buff in percent as a part of one; 0 without it.
Fixed PartOf(int32_t smid, TriggerBuffType type) {
    Fixed percent;
    BuffManagerV2::Instance().GetBuffValue(smid, type, percent);
    return percent / 100;
}
bool HasBuff(int32_t smid, TriggerBuffType type) {
    Fixed value;
    return BuffManagerV2::Instance().GetBuffValue(smid, type, value);
}

}  // namespace

SoldierSystem* SoldierSystem::Of(GameMode game_mode) {
    const BattleParts* mode = FindBattleParts(game_mode);
    return mode ? &mode->frame.soldier_system() : nullptr;
}

void SoldierSystem::Init(const BattleStart& start) {
    Clear();
    start_ = start;
    EVENT_DEFINE::KILL_ALL_ENEMY.Listen(engine::Bind<&SoldierSystem::KillAlllEnemy>(this));
    EVENT_DEFINE::KILL_ENEMY_BY_SMID.Listen(engine::Bind<&SoldierSystem::KillEnemyBySmid>(this));
    init_finish_ = true;
}

void SoldierSystem::FrameUpdate() {
    if (!init_finish()) return;
    BeginFrame();
    for (const int32_t smid : GetAllSoilder()) {
        engine::Guard("enemy", [&] { UpdateSoldier(smid); });
    }
    commonds.FrameUpdate();
    FunSoldiersDead();
    gold_bosses.CheckGoodBossSendReward();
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

void SoldierSystem::UpdateSoldier(int32_t smid) {
    const ECSDataManager& units = ECSDataManager::Instance();
    SoliderData* data = FindData(smid);
    HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(smid);
    const EnemyConfigComponent* config = units.soliderConfigDataDict.TryGetRefValue(smid);
    UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(smid);
    if (!data || !health || !config || !transform) return;

    ++player_enemey_count_[config->owner_smid];
    if (config->group & EnemyConfigComponent::BLUE_GROUP) blue_counted_ += config->pop;
    if (config->group & EnemyConfigComponent::RED_GROUP) red_counted_ += config->pop;

    const Soldier soldier{*data, *config, *health, *transform};
    if (const std::optional<int32_t> death = DeathOf(soldier)) {
        Die(*data, *config, *death);
        return;
    }
    UpdateStatus(*data, *config);
    Act(soldier);
    for (const bool is_blue : {true, false}) {
        const uint8_t side = is_blue ? EnemyConfigComponent::BLUE_GROUP : EnemyConfigComponent::RED_GROUP;
        if (config->group & side) {
            MutltPhyicsManager::Instance().MoveAndCheck(smid, is_blue, transform->Position2D());
        }
    }
}

std::optional<int32_t> SoldierSystem::DeathOf(const Soldier& soldier) const {
    if (soldier.data.destory_time == TimeUtils::GetCurrentTimeIndex()) return SOLDIER_DEAD_TYPE_PATHEND;
    return std::nullopt;
}

void SoldierSystem::UpdateStatus(SoliderData& soldier, const EnemyConfigComponent& config) const {
    const int32_t smid = soldier.smid;
    const bool is_immune = HasBuff(smid, TriggerBuffType::immune_control);
    Fixed slow = is_immune
                     ? Fixed()
                     : std::clamp<Fixed>(PartOf(smid, TriggerBuffType::slow_move_speed), 0, Fixed::Of("0.9"));
    const Fixed resist = HasBuff(smid, TriggerBuffType::slow_move_speed_resist)
                             ? std::clamp<Fixed>(PartOf(smid, TriggerBuffType::slow_move_speed_resist), 0, 1)
                             : Fixed(1);
    Fixed faster = std::max<Fixed>(0, PartOf(smid, TriggerBuffType::add_move_speed));
    bool is_stunned = !is_immune && HasBuff(smid, TriggerBuffType::dizzy);
    if (HasBuff(smid, TriggerBuffType::immune_any_control)) {
        faster = 0;
        slow = 0;
        is_stunned = false;
    }
    soldier.add_speed_value = faster;
    soldier.slow_speed_value = slow * resist;
    if (faster > 0) Show(EVENT_DEFINE::EFFECT_SINGLE_ADD_SPEED, smid);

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

void SoldierSystem::Walk(SoliderData& soldier, const EnemyConfigComponent& config,
                         UnitTransform& transform) const {
    soldier.is_force_use_logic_pos = false;
    soldier.graph_state = ECSDataManager::SOLIDER_GRAPH_STATE_MOVE;
    const Fixed factor = 1 - soldier.slow_speed_value.Get() + soldier.add_speed_value.Get();
    const Fixed speed = Fixed(config.config->move_speed) * factor;
    const Fixed step = speed * TimeUtils::dt * Fixed::Of("0.01");
    const Fixed dist = soldier.dist + step;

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

void SoldierSystem::Strike(const Soldier& soldier, int32_t opponent, int32_t damage) {
    const AttackCommond& hit = AttackCommondSystem::Instance().CreateAttackCommond(
        {.target_smid = opponent,
         .damage = damage,
         .type_value = AttackCommondUtils::ACTION_TYPE::NORMAL | AttackCommondUtils::TYPE::REAL_DAMAGE,
         .attacker_session_id = soldier.config.owner_smid,
         .hero_smid = soldier.data.smid});
    EnemyAttackCommondSystem::Instance().DoAttack(hit.bucket_id);
}

bool SoldierSystem::Die(SoliderData& soldier, const EnemyConfigComponent& config, int32_t dead_type) {
    soldier.is_will_remove_dead = true;
    return remove_solider_list_.try_emplace(soldier.smid, DeadSoldierStruct{config.group, dead_type}).second;
}

void SoldierSystem::FunSoldiersDead() {
    const ECSDataManager& units = ECSDataManager::Instance();
    for (const auto& [smid, dead] : remove_solider_list_) {
        // The records of a dead enemy stay valid to the end of the tick, also when it has left the tables.
        const EnemyConfigComponent* config = units.soliderConfigDataDict.TryGetRefValue(smid);
        const UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(smid);
        if (config) {
            engine::Guard("dead enemy", [&, type = dead.dead_type] { OnEnemyDead(*config, type); });
        }
        TriggerGameManager::Instance().RemoveSourceDB(smid);
        ForgetData(config, smid);
        ECSDataManager::Instance().ClearData(smid);
        EVENT_DEFINE::REMOVE_GRAPH_ID.Queue(smid);
        if (dead.group & EnemyConfigComponent::BLUE_GROUP)
            MutltPhyicsManager::Instance().RemoveBody(smid, true);
        if (dead.group & EnemyConfigComponent::RED_GROUP)
            MutltPhyicsManager::Instance().RemoveBody(smid, false);
        if (config && transform) ShowDeath(*config, transform->Position, dead.dead_type);
        solid_list_.Remove(smid);
    }
    remove_solider_list_.clear();
}

void SoldierSystem::ShowDeath(const EnemyConfigComponent& config, engine::FixedVec3 place,
                              int32_t dead_type) const {
    ShowFarewell(config, place, dead_type == SOLDIER_DEAD_TYPE_PATHEND,
                 IsMode(start_.game_mode, ModeFamily::versus));
    if (config.enemy_type() != EnemyType::LIMITED_TIME_BOSS) return;
    DelayFrameManager::Instance().AddAction(
        TimeUtils::GetCurrentTimeIndex() + limited_boss_farewell,
        [smid = config.smid] { Show(EVENT_DEFINE::HIDE_LIMITET_TIME_BOSS_HP, smid); });
}

void SoldierSystem::AddSoilder(int32_t smid) {
    if (!init_finish_) return;
    add_solider_list_.push_back(smid);
    TriggerGameManager::Instance().AddSourceDB(smid);
}

void SoldierSystem::BeginFrame() {
    for (auto& [owner, count] : player_enemey_count_) count = 0;
    blue_counted_ = 0;
    red_counted_ = 0;
    solid_list_.AddRange(std::exchange(add_solider_list_, {}));
}

void SoldierSystem::Clear() {
    init_finish_ = false;
    EVENT_DEFINE::KILL_ALL_ENEMY.Ignore(engine::Bind<&SoldierSystem::KillAlllEnemy>(this));
    EVENT_DEFINE::KILL_ENEMY_BY_SMID.Ignore(engine::Bind<&SoldierSystem::KillEnemyBySmid>(this));
    solid_list_.Clear();
    add_solider_list_.clear();
    remove_solider_list_.clear();
    player_enemey_count_.clear();
    commonds.Clear();
    gold_bosses.Clear();
    blue_alive_ = 0;
    red_alive_ = 0;
}

void SoldierSystem::AddTo(StateDigest& digest) const {
    digest.AddList(solid_list_.GetReadOnlyArray());
    digest.AddList(add_solider_list_);
    commonds.AddTo(digest);
    const ECSDataManager& units = ECSDataManager::Instance();
    for (const int32_t smid : GetAllSoilder()) {
        const SoliderData* soldier = FindData(smid);
        const HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(smid);
        const UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(smid);
        const tolvi::Cell<int32_t>* opponent = units.soldier_look_summon.TryGetRefValue(smid);
        if (!soldier || !health || !transform || !opponent) continue;
        digest.AddAll(soldier->dist, soldier->is_loop_move, soldier->be_control_time,
                      soldier->is_resist_control, soldier->destory_time, soldier->add_to_revive,
                      soldier->revive_time, soldier->revive_hp_percent, soldier->enemy_summon_id);
        digest.AddAll(health->hp, health->total_hp, health->dead_type, health->shield, health->total_shield,
                      health->armor, transform->Position, *opponent);
    }
}

}  // namespace game
