#include "battle/combat/soldiers/summon_solider_system.h"

#include <algorithm>
#include <utility>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/soldiers/summon_hits.h"
#include "battle/combat/unit_events.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/battle_define.h"
#include "config/managers/battles/enemy_config_manager.h"
#include "engine/core/guard.h"

namespace game {

using engine::Fixed;
using engine::FixedVec3;
using Hero = engine::Shared<BasicHero>;

namespace {

enum class SummonAnimation : int32_t { MOVE = 0, DEAD = 1, IDLE = 2, ATTACK = 3, BIRTH = 4 };

void ShowSummonAnimation(int32_t smid, SummonAnimation animation, float speed = 1) {
    Show(EVENT_DEFINE::ECS_SUMMON_SOLDIER_PLAY_ANIMATION, smid, static_cast<int32_t>(animation), speed);
}

Hero HeroOf(int32_t smid) {
    return BasicHeroManager::Instance().GetHero(smid);
}

void MarkDirty(int32_t hero_smid) {
    if (const Hero hero = HeroOf(hero_smid)) hero->is_summon_target_dirty = true;
}

void AddNew(engine::PoolVector<int32_t>& list, int32_t smid) {
    if (!Has(list, smid)) list.push_back(smid);
}

FixedVec3 Towards(const UnitTransform& from, const UnitTransform& to) {
    return Normalized(to.Position.Get() - from.Position.Get());
}

bool IsWithinReach(const SummonSoliderData& data, const UnitTransform& from, const UnitTransform& to) {
    return SquaredDistance(from.Position2D(), to.Position2D()) <= data.attack_range * data.attack_range;
}

}  // namespace

void SummonSoliderSystem::Init() {
    Clear();
    init_finish_ = true;
}

void SummonSoliderSystem::Clear() {
    init_finish_ = false;
    current_frame_ = 0;
    summon_solid_list_.Clear();
    commonds_.clear();
    remove_summon_solid_list_.clear();
    summon_owner_list_datas_.clear();
    summon_owner_list_.clear();
}

void SummonSoliderSystem::AddSummonSoilder(int32_t smid) {
    if (init_finish_) commonds_.push_back({&SummonSoliderSystem::Add, smid});
}

void SummonSoliderSystem::FrameUpdate() {
    if (!init_finish_) return;
    current_frame_ = TimeUtils::GetCurrentTimeIndex();
    RunCommonds();
    remove_summon_solid_list_.clear();
    // An owner that has left gives its place to the next one, whose turn is in the next tick then.
    for (size_t index = 0; index < summon_owner_list_.size(); ++index) UpdateTarget(index);
    for (const int32_t smid : summon_solid_list_.GetReadOnlyArray()) {
        engine::Guard("summoned fighter", [&] { UpdateSummon(smid); });
    }
}

// What comes and goes.

void SummonSoliderSystem::RunCommonds() {
    // What one brings about comes behind all others.
    for (size_t i = 0; i < commonds_.size(); ++i) {
        const Commond commond = commonds_[i];
        const SummonSoliderConfigComponent* unit =
            ECSDataManager::Instance().summonSoliderConfigDataDict.TryGetRefValue(commond.smid);
        if (unit) engine::Guard("summoned fighters", [&] { (this->*commond.run)(*unit); });
    }
    commonds_.clear();
}

void SummonSoliderSystem::Add(const SummonSoliderConfigComponent& unit) {
    const int32_t owner = unit.fellow_hero_target_smid;
    if (!HeroOf(owner)) return Remove(unit);
    summon_solid_list_.Add(unit.smid);
    const auto [place, is_first] = summon_owner_list_datas_.try_emplace(owner);
    if (is_first) summon_owner_list_.push_back(owner);
    place->second.idle_list.push_back(unit.smid);
    place->second.summon_id.push_back(unit.smid);
    MarkDirty(owner);
}

void SummonSoliderSystem::Remove(const SummonSoliderConfigComponent& unit) {
    const int32_t smid = unit.smid;
    const int32_t owner = unit.fellow_hero_target_smid;
    MarkDirty(owner);
    if (const auto found = summon_owner_list_datas_.find(owner); found != summon_owner_list_datas_.end()) {
        std::erase(found->second.idle_list, smid);
        std::erase(found->second.summon_id, smid);
        if (found->second.summon_id.empty()) {
            summon_owner_list_datas_.erase(found);
            std::erase(summon_owner_list_, owner);
        }
    }
    EVENT_DEFINE::HERO_SUMMON_COUNT_CHANGE(unit.summon_hero_smid).Raise(-1);
    ShowSummonAnimation(smid, SummonAnimation::DEAD);
    Show(EVENT_DEFINE::REMOVE_SUMMON_HP, smid);
    ECSDataManager::Instance().ClearData(smid);
    EVENT_DEFINE::REMOVE_GRAPH_ID.Queue(smid);
    summon_solid_list_.Remove(smid);
}

void SummonSoliderSystem::RecycleIdle(const SummonSoliderConfigComponent& unit) {
    const auto owner = summon_owner_list_datas_.find(unit.fellow_hero_target_smid);
    if (owner != summon_owner_list_datas_.end()) AddNew(owner->second.idle_list, unit.smid);
}

void SummonSoliderSystem::AddRemoveSoldierList(const SummonSoliderConfigComponent& unit, Death death) {
    if (!remove_summon_solid_list_.insert(unit.smid).second) return;
    commonds_.push_back({&SummonSoliderSystem::Remove, unit.smid});
    if (death == Death::Silent) return;
    EVENT_DEFINE::SUMMON_DEAD_CALL_BACK(unit.summon_hero_smid).Raise(unit.smid);
}

// Pairs helpers with the enemies that they fight.

void SummonSoliderSystem::UpdateTarget(size_t owner_index) {
    const int32_t owner = summon_owner_list_[owner_index];
    const Hero hero = HeroOf(owner);
    if (!hero) {
        summon_owner_list_datas_.erase(owner);
        summon_owner_list_.erase(summon_owner_list_.begin() + static_cast<ptrdiff_t>(owner_index));
        return;
    }
    if (!std::exchange(hero->is_summon_target_dirty, false)) return;
    const auto data = summon_owner_list_datas_.find(owner);
    if (data != summon_owner_list_datas_.end()) ShareTargets(*hero, data->second);
}

// An enemy whom nobody holds gets the one that has waited longest. Who is left helps the others, and goes on
// waiting.
void SummonSoliderSystem::ShareTargets(const BasicHero& hero, SummonOwnerIdleListData& owner) const {
    const ECSDataManager& units = ECSDataManager::Instance();
    const BasicHero::EnemyIds& enemies = hero.attack_enemy_targets;
    for (const int32_t smid : owner.summon_id) {
        SummonSoliderData* data = units.summonSoliderDataDict.TryGetRefValue(smid);
        if (!data || data->move_target_smid == -1) continue;
        if (enemies.contains(data->move_target_smid)) continue;
        data->move_target_smid = -1;
        AddNew(owner.idle_list, smid);
    }
    if (enemies.empty()) return;
    for (const int32_t enemy : enemies) {
        if (owner.idle_list.empty()) return;
        tolvi::Cell<int32_t>* opponent = units.soldier_look_summon.TryGetRefValue(enemy);
        if (!opponent || *opponent != -1) continue;
        const int32_t smid = owner.idle_list.front();
        owner.idle_list.erase(owner.idle_list.begin());
        SummonSoliderData* data = units.summonSoliderDataDict.TryGetRefValue(smid);
        const SummonSoliderConfigComponent* unit = units.summonSoliderConfigDataDict.TryGetRefValue(smid);
        const EnemyConfigComponent* config = units.soliderConfigDataDict.TryGetRefValue(enemy);
        if (!data || !unit) continue;
        data->move_target_smid = enemy;
        if (unit->config->is_resist_enemy && config && config->damage_summon != -1) *opponent = smid;
    }
    for (const int32_t smid : owner.idle_list) {
        SummonSoliderData* data = units.summonSoliderDataDict.TryGetRefValue(smid);
        if (!data || data->move_target_smid != -1) continue;
        data->move_target_smid = *enemies.nth(static_cast<size_t>(data->summon_index) % enemies.size());
    }
}

void SummonSoliderSystem::ActionClearTarget(const Unit& unit) {
    const auto owner = summon_owner_list_datas_.find(unit.config.fellow_hero_target_smid);
    if (owner != summon_owner_list_datas_.end() && !Has(owner->second.idle_list, unit.data.smid)) {
        commonds_.push_back({&SummonSoliderSystem::RecycleIdle, unit.data.smid});
    }
    unit.data.move_target_smid = -1;
}

// What one does.

void SummonSoliderSystem::UpdateSummon(int32_t smid) {
    const ECSDataManager& units = ECSDataManager::Instance();
    UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(smid);
    SummonSoliderData* data = units.summonSoliderDataDict.TryGetRefValue(smid);
    const SummonSoliderConfigComponent* config = units.summonSoliderConfigDataDict.TryGetRefValue(smid);
    if (!transform || !data || !config) return;

    const Hero hero = HeroOf(config->summon_hero_smid);
    if (!hero) return AddRemoveSoldierList(*config, Death::Silent);
    // The oldest come first here, and give way to newer ones.
    if (hero->currentRemoveSummonNumber >= 1) {
        --hero->currentRemoveSummonNumber;
        return AddRemoveSoldierList(*config, Death::Silent);
    }
    if (!HeroOf(config->fellow_hero_target_smid)) return AddRemoveSoldierList(*config, Death::Silent);
    const bool has_time = data->dead_frame >= current_frame_ || config->config->is_resist_enemy;
    if (data->hp > 0 && has_time) {
        Act({*config, *data, *transform});
    } else {
        AddRemoveSoldierList(*config, Death::Told);
    }
}

void SummonSoliderSystem::Act(const Unit& unit) {
    switch (unit.data.state) {
        case BIRTH:
            if (current_frame_ == unit.data.init_time + 1)
                ShowSummonAnimation(unit.data.smid, SummonAnimation::BIRTH);
            if (current_frame_ >= unit.data.init_time + BIRTH_INIT_FRAME) SetState(unit.data, SEEK);
            break;
        case SEEK:
            return Seek(unit);
        case MOVE:
            return Move(unit);
        case ATTACK:
            return Attack(unit);
        default:
            break;
    }
}

void SummonSoliderSystem::Seek(const Unit& unit) {
    const ECSDataManager& units = ECSDataManager::Instance();
    const int32_t target = unit.data.move_target_smid;
    const HpComponentData* health = units.soliderHpDataDict.TryGetRefValue(target);
    const UnitTransform* place = units.unitTransformDataDict.TryGetRefValue(target);
    if (!health || health->hp <= 0 || !place) return;
    if (IsWithinReach(unit.data, unit.transform, *place)) {
        unit.transform.SetValue(unit.transform.Position, Towards(unit.transform, *place));
        SetState(unit.data, ATTACK);
    } else if (SquaredDistance(unit.config.watch_pos2d, place->Position2D()) >
               unit.config.watch_range_squared) {
        ActionClearTarget(unit);
    } else if (unit.config.config->is_near_attack_mode) {
        SetState(unit.data, MOVE);
    }
}

void SummonSoliderSystem::Move(const Unit& unit) {
    const UnitTransform* place =
        ECSDataManager::Instance().unitTransformDataDict.TryGetRefValue(unit.data.move_target_smid);
    if (!place) return SetState(unit.data, SEEK);
    const FixedVec3 direction = Towards(unit.transform, *place);
    if (IsWithinReach(unit.data, unit.transform, *place)) {
        unit.transform.SetValue(unit.transform.Position, direction);
        return SetState(unit.data, ATTACK);
    }
    const FixedVec3 step = direction * unit.data.move_speed * TimeUtils::dt / 100;
    unit.transform.SetValue(unit.transform.Position + step, direction);
}

void SummonSoliderSystem::Attack(const Unit& unit) {
    const int32_t frames = current_frame_ - unit.data.start_attack_frame;
    if (frames == unit.data.attack_speed_frame / 2) ActionAttackTarget(unit.config, unit.data);
    if (frames <= unit.data.attack_speed_frame) return;
    unit.data.start_attack_frame = -1;
    SetState(unit.data, SEEK);
}

void SummonSoliderSystem::SetState(SummonSoliderData& data, int32_t next) const {
    data.state = next;
    switch (next) {
        case ATTACK:
            data.start_attack_frame = current_frame_;
            data.attack_target_smid = data.move_target_smid.Get();
            return ShowSummonAnimation(
                data.smid, SummonAnimation::ATTACK,
                float{BATTLE_DEFINE::FRAME_RATE} / static_cast<float>(data.attack_speed_frame));
        case MOVE:
            return ShowSummonAnimation(data.smid, SummonAnimation::MOVE);
        default:
            return ShowSummonAnimation(data.smid, SummonAnimation::IDLE);
    }
}

void SummonSoliderSystem::AddTo(StateDigest& digest) const {
    const ECSDataManager& units = ECSDataManager::Instance();
    digest.Add(commonds_.size());
    for (const int32_t smid : summon_solid_list_.GetReadOnlyArray()) {
        const SummonSoliderData* data = units.summonSoliderDataDict.TryGetRefValue(smid);
        const UnitTransform* transform = units.unitTransformDataDict.TryGetRefValue(smid);
        if (!data || !transform) continue;
        digest.AddAll(smid, data->state, data->move_target_smid, data->attack_target_smid, data->hp,
                      data->start_attack_frame, data->is_attacked, data->dead_frame, data->damage,
                      data->move_speed, data->attack_speed_frame, transform->Position);
    }
    for (const int32_t owner : summon_owner_list_) {
        const auto found = summon_owner_list_datas_.find(owner);
        if (found != summon_owner_list_datas_.end()) digest.AddList(found->second.idle_list);
    }
}

}  // namespace game

INSTANCE(game::SummonSoliderSystem)
