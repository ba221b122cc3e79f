#include "battle/combat/skills/emitters.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/combat/skills/skill_in_game_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/players/player_in_game_manager.h"
#include "battle/units/ecs_data_manager.h"
#include "config/records/heroes.h"
#include "engine/core/guard.h"

namespace game {

using engine::Fixed;
using engine::FixedVec3;

namespace {

constexpr int32_t most_targets = 1000;  // whatever a table says

}  // namespace

void EmitterManager::Init(int32_t session_id) {
    Clear();
    session_id_ = session_id;
    init_finish_ = true;
}

void EmitterManager::Clear() {
    init_finish_ = false;
    emitters_.clear();
    need_add_.clear();
    remove_set_.clear();
}

void EmitterManager::Add(Emitter emitter) {
    emitter.start.target_count = std::clamp(emitter.start.target_count, 0, most_targets);
    need_add_.push_back(std::move(emitter));
}

void EmitterManager::FrameUpdate() {
    if (!init_finish_) return;
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    for (Emitter& emitter : emitters_) {
        const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(emitter.start.hero_smid);
        if (!hero || remove_set_.contains(emitter.start.owner_smid)) {
            emitter.is_over = true;
        } else {
            engine::Guard("emitter", [&] { Tick(emitter, *hero, now); });
        }
    }
    std::erase_if(emitters_, [](const Emitter& emitter) { return emitter.is_over; });
    remove_set_.clear();
    std::move(need_add_.begin(), need_add_.end(), std::back_inserter(emitters_));
    need_add_.clear();
}

// The last shot may come when the time is up already.
void EmitterManager::Tick(Emitter& emitter, BasicHero& hero, int32_t now) const {
    if (now - emitter.last_time > emitter.start.interval) {
        emitter.last_time = now;
        ShootVolley(emitter, hero);
    }
    emitter.is_over =
        emitter.is_counted ? emitter.shots_left < 1 : emitter.dead_time != -1 && emitter.dead_time < now;
}

void EmitterManager::ShootVolley(Emitter& emitter, BasicHero& hero) const {
    const bool is_at_first = emitter.start.shot_type == 0;
    if (is_at_first && !CanShootAtFirst(hero)) return;
    const engine::PoolVector<int32_t> targets(hero.skill_enemy_targets.begin(),
                                              hero.skill_enemy_targets.end());
    const auto count = static_cast<int32_t>(targets.size());
    for (int32_t i = 0; i < emitter.start.target_count; ++i) {
        const bool has_left = hero.SMID() == -1;  // by what the last shot did
        if (has_left || (emitter.is_counted && emitter.shots_left < 1)) return;
        int32_t target = -1;
        if (is_at_first) {
            target = hero.firstSkillEnemyTarget();
        } else if (emitter.is_counted && count > 0) {
            target = targets[static_cast<size_t>(emitter.shots_left % count)];
        } else if (i < count) {
            target = targets[static_cast<size_t>(i)];
        }
        if (target == -1) return;
        if (Shoot(emitter, hero, i, target)) --emitter.shots_left;
    }
}

void EmitterManager::AddTo(StateDigest& digest) const {
    for (const Emitter& emitter : emitters_) {
        digest.AddAll(emitter.start.owner_smid, emitter.start.hero_smid, emitter.last_time,
                      emitter.shots_left);
    }
}

void BulletEmitterManager::AddBulletTimeEmitter(const EmitterStart& start, int32_t skill_damage_id,
                                                const BulletConfigVO* bullet, int32_t dead_time) {
    Emitter emitter{
        .start = start, .dead_time = dead_time, .bullet = bullet, .skill_damage_id = skill_damage_id};
    // Several start on a circle around the place.
    const int32_t count = std::min(start.target_count, most_targets);
    for (int32_t i = 1; count > 1 && i <= count; ++i) {
        const Fixed angle = Fixed(i * (360 / count)) * Fixed::degree;
        const int32_t smid =
            tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_BULLET);
        emitter.shots.push_back(
            {smid, start.start_pos + FixedVec3{engine::Cos(angle), 0, engine::Sin(angle)}});
    }
    Add(std::move(emitter));
}

void BulletEmitterManager::AddBulletCountEmitter(const EmitterStart& start, int32_t skill_damage_id,
                                                 const BulletConfigVO* bullet, int32_t bullet_count) {
    Add({.start = start,
         .is_counted = true,
         .shots_left = bullet_count,
         .bullet = bullet,
         .skill_damage_id = skill_damage_id});
}

bool BulletEmitterManager::CanShootAtFirst(const BasicHero& hero) const {
    return hero.current_mp() > 0;
}

bool BulletEmitterManager::Shoot(const Emitter& emitter, BasicHero&, int32_t index, int32_t target) const {
    FixedVec3 pos;
    PlayerInGameVO* player = PlayerInGameManager::GetPlayer(SessionId());
    if (!player || !ECSDataManager::Instance().GetEcsDataPos(target, pos)) return false;
    const EmitterStart& start = emitter.start;
    const Shot shot = emitter.shots.empty() ? Shot{start.hero_smid, start.start_pos}
                                            : emitter.shots[static_cast<size_t>(index)];
    ShowLive(EVENT_DEFINE::EVENT_SHOW_BULLET_EFFECT, false, shot.start_pos, pos,
             TableRow<BulletConfigVO>{emitter.bullet}, shot.smid, target);
    player->trigger_dispatch.SkillEditorDoPipeline(emitter.skill_damage_id, start.hero_smid, target);
    return true;
}

void SkillEmitterManager::AddSkillTimeEmitter(const EmitterStart& start, std::string_view skill_id,
                                              int32_t dead_time) {
    Add({.start = start, .dead_time = dead_time, .skill_id = engine::PoolString(skill_id)});
}

void SkillEmitterManager::AddSkillCountEmitter(const EmitterStart& start, std::string_view skill_id,
                                               int32_t skill_count) {
    Add({.start = start,
         .is_counted = true,
         .shots_left = skill_count,
         .skill_id = engine::PoolString(skill_id)});
}

bool SkillEmitterManager::Shoot(const Emitter& emitter, BasicHero& hero, int32_t, int32_t target) const {
    SkillInGameManager::Instance().AutoSpellSkill(hero, emitter.start.start_pos, emitter.skill_id, 1, target);
    return true;
}

}  // namespace game
