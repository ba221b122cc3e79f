/*
 * Turns shots into hits that land after a flight. A bullet that does not spring is shot within
 * BulletDoAttack; one that does waits in bullets_, where FrameUpdate fires its next shot once the
 * last has hit. bullets_ and bullets_list_ are changed in step, so that an index means the same
 * bullet in both. The hit itself is a command of AttackCommondSystem, which is handed on or
 * returned on the way.
 */
#include "battle/combat/attack/bullet_in_game_system_manager.h"

#include <algorithm>

#include "base/lazy_state_machine_guid_utils.h"
#include "battle/combat/attack/attack_commond_system.h"
#include "battle/combat/buffs/buff_manager_v2.h"
#include "battle/combat/effect_events.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/show.h"
#include "battle/loop/time_utils.h"
#include "battle/units/ecs_data_manager.h"
#include "config/constants/battle_define.h"
#include "config/records/heroes.h"

namespace game {

using engine::Fixed;

namespace {

// In frames. Without a speed it is there at once.
int32_t FlightTime(const BulletConfigVO& bullet, Fixed distance) {
    if (bullet.speed <= 0) return 0;
    // A distance of 12 at speed 6 takes 2 * FRAME_RATE frames.
    return (distance / bullet.speed * BATTLE_DEFINE::FRAME_RATE).ToInt();
}

}  // namespace

void BulletInGameSystemManager::Init() {
    Clear();
    init_finish_ = true;
}

void BulletInGameSystemManager::Clear() {
    init_finish_ = false;
    bullets_.clear();
    bullets_list_.Clear();
}

void BulletInGameSystemManager::BulletDoAttack(bool is_hero_make, int32_t hero_smid, int32_t target_smid,
                                               const BulletConfigVO* config, engine::FixedVec3 start_pos,
                                               engine::FixedVec3 end_pos, int32_t bucket_id) {
    // The caller has given the command away, so it goes back to the pool here, or its slot would
    // stay taken.
    if (!init_finish_ || !config) return AttackCommondSystem::Instance().ReturnCommond(bucket_id);
    const Shot shot{is_hero_make, hero_smid, target_smid, config, start_pos, end_pos, bucket_id};
    if (config->ejection_count < 1) {
        DoSingleBulletAttack(shot);
        return;
    }
    Fixed more;
    BuffManagerV2::Instance().GetBuffValue(hero_smid, TriggerBuffType::add_ejection_bullet_count, more);
    const int32_t smid = tolvi::LazyStateMachineGuidUtils::GetGUID(tolvi::GUID_TYPE_DEFINE::GUID_TYPE_BULLET);
    // attack_frame starts at 0, so the first shot is due in the first update whose frame is above
    // 0. An eject_count of 3 makes up to four shots: it falls to 2, 1 and 0 with another to come,
    // and to -1 after the last.
    bullets_.push_back({smid, shot, config->ejection_count + more.ToInt()});
    bullets_list_.Add(smid);
}

// Answers the frame of the hit.
int32_t BulletInGameSystemManager::DoSingleBulletAttack(const Shot& shot) {
    AttackCommondSystem& attacks = AttackCommondSystem::Instance();
    int32_t hit_frame = TimeUtils::GetCurrentTimeIndex();
    const int32_t flight = FlightTime(*shot.config, Distance(shot.start_pos, shot.end_pos));
    switch (shot.config->trajectory_type) {
        case 0:
        case 1:
            hit_frame += flight;
            attacks.DoAttack(shot.bucket_id, hit_frame);
            break;
        case 2:
        case 3:
        case 4:
            // The hit is handed over at once; the two frames only hold back the next spring.
            hit_frame += 2;
            attacks.DoAttack(shot.bucket_id);
            break;
        case 5:
            // Covers the way twice: a flight of 10 frames hits after 20.
            hit_frame += 2 * flight;
            attacks.DoAttack(shot.bucket_id, hit_frame);
            break;
        default:
            attacks.ReturnCommond(shot.bucket_id);
            break;
    }
    ShowLive(EVENT_DEFINE::EVENT_SHOW_BULLET_EFFECT, shot.is_hero_make, shot.start_pos, shot.end_pos,
             TableRow<BulletConfigVO>{shot.config}, shot.hero_smid, shot.target_smid);
    return hit_frame;
}

// The latest one first.
void BulletInGameSystemManager::FrameUpdate() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    // Runs from the end, since erasing moves only the bullets behind i, which have had their turn.
    for (size_t i = bullets_.size(); i-- > 0;) {
        if (!UpdateEjectBullet(now, bullets_[i])) continue;
        bullets_.erase(bullets_.begin() + static_cast<ptrdiff_t>(i));
        bullets_list_.RemoveAt(static_cast<int>(i));
    }
}

// Answers whether that was its last shot.
bool BulletInGameSystemManager::UpdateEjectBullet(int32_t now, EjectionBulletV2VO& bullet) {
    // The next shot comes strictly after the hit: one that lands in frame 50 is followed from
    // frame 51 on.
    if (bullet.attack_frame >= now) return false;
    AttackCommondSystem& attacks = AttackCommondSystem::Instance();
    AttackCommond hit = attacks.GetAttackCommond(bullet.next.bucket_id);  // not ours after the shot
    bullet.attack_frame = DoSingleBulletAttack(bullet.next);
    if (--bullet.eject_count < 0) return true;

    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(bullet.next.hero_smid);
    if (!hero) return true;
    engine::PoolVector<int32_t> others;
    for (const int32_t enemy : hero->attack_enemy_targets) {
        if (enemy != bullet.next.target_smid) others.push_back(enemy);
    }
    if (others.empty()) return true;
    // The bullet is seen to fly at one enemy and may hurt another one: all clients agree on that.
    const size_t count = others.size();
    // Not negative, as the last shot has returned above. With 3 others and 2 left, the bullet
    // flies to others[105 % 3], the first, while the hit goes to others[2].
    const auto left = static_cast<size_t>(bullet.eject_count);
    engine::FixedVec3 pos;
    if (!ECSDataManager::Instance().GetEcsDataPos(others[(count + left + 100) % count], pos)) return true;
    hit.target_smid = others[left % count];
    bullet.next.is_hero_make = false;
    bullet.next.target_smid = hit.target_smid;
    bullet.next.start_pos = bullet.next.end_pos;
    bullet.next.end_pos = {pos.x, 1, pos.z};
    // Taken only after the last way out, so a bullet that ends early leaves no unused command
    // behind.
    bullet.next.bucket_id = attacks.CreateAttackCommond(hit).bucket_id;
    return false;
}

void BulletInGameSystemManager::AddTo(StateDigest& digest) const {
    for (const EjectionBulletV2VO& bullet : bullets_) {
        const Shot& next = bullet.next;
        digest.AddAll(bullet.smid, next.hero_smid, next.target_smid, next.start_pos, next.end_pos,
                      next.bucket_id, bullet.eject_count, bullet.attack_frame);
    }
}

}  // namespace game

INSTANCE(game::BulletInGameSystemManager)
