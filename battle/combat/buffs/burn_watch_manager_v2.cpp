/*
 * Repeats damage on a target every 30 frames until its end frame. AddBurnBuff merges a burn into
 * damage_map_ by source and target, and files a new key under the slot of the current frame.
 * FrameUpdate handles one slot per call, so a frame without a call loses the hits of its slot. A
 * key in a slot has its entry in the map, and both go together.
 */
#include "battle/combat/buffs/burn_watch_manager_v2.h"

#include <algorithm>

#include "battle/combat/attack/attack_commond_system.h"
#include "battle/combat/heroes/basic_hero_manager.h"
#include "battle/loop/time_utils.h"
#include "battle/units/ecs_data_manager.h"

namespace game {

using engine::Fixed;

namespace {

// With a rhythm of 30, frames 7, 37 and 67 share slot 7. The frame must not be negative, or the
// index would lie outside the slots.
size_t SlotOf(int32_t frame, int32_t rhythm) {
    return static_cast<size_t>(frame % rhythm);
}

}  // namespace

void BurnWatchManagerV2::AddBurnBuff(const AddBurnBuffVO& burn) {
    const BuffManagerV2& buffs = BuffManagerV2::Instance();
    Fixed percentage, more_damage, more_time;
    buffs.GetBuffValue(burn.source_id, TriggerBuffType::add_burn_damage_percentage, percentage);
    buffs.GetBuffValue(burn.source_id, TriggerBuffType::add_burn_damage, more_damage);
    buffs.GetBuffValue(burn.source_id, TriggerBuffType::add_burn_damage_time, more_time);
    // A burn of 200 with 50 percent and 10 more hits for 200 * 1.5 + 10 = 310.
    const int64_t damage = (burn.damage * (1 + percentage / 100) + more_damage).ToLong();
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    const int32_t end_frame = now + burn.duration + more_time.ToInt();

    const Key key(burn.source_id, burn.target_smid);
    const auto [place, is_new] = damage_map_.try_emplace(key);
    BurnsInstance& instance = place->second;
    instance.damage += damage;
    instance.end_frame = is_new ? end_frame : std::max(instance.end_frame, end_frame);
    // The key is in its slot already; a second one would hit twice in a round. Session id and
    // level stay those of the first burn.
    if (!is_new) return;
    const engine::Shared<BasicHero> hero = BasicHeroManager::Instance().GetHero(burn.source_id);
    instance.attacker_session_id = burn.player_session_id;
    instance.hero_level = hero ? hero->level : 0;
    burnsWatches_[SlotOf(now, rhythm)].push_back(key);
}

void BurnWatchManagerV2::FrameUpdate() {
    const int32_t now = TimeUtils::GetCurrentTimeIndex();
    std::erase_if(burnsWatches_[SlotOf(now, rhythm)], [&](const Key& key) {
        const auto burn = damage_map_.find(key);
        // The end frame brings no hit: a burn from frame 10 to 100 hits at 40 and 70, and at 10 if
        // it was added before that frame's update.
        if (now < burn->second.end_frame) {
            Hit(key, burn->second);
            return false;
        }
        damage_map_.erase(burn);
        return true;
    });
}

void BurnWatchManagerV2::Hit(const Key& key, const BurnsInstance& burn) {
    const auto [source, target] = key;
    // A target without health data is passed over, but its burn stays until it ends.
    if (!ECSDataManager::Instance().soliderHpDataDict.ContainsKey(target)) return;
    const AttackCommond& hit = AttackCommondSystem::Instance().CreateAttackCommond(
        {.target_smid = target,
         .damage = burn.damage,
         .type_value = AttackCommondUtils::TYPE::OTHER | AttackCommondUtils::ACTION_TYPE::ALL,
         .attacker_session_id = burn.attacker_session_id,
         .hero_smid = source,
         .hero_level = burn.hero_level});
    AttackCommondSystem::Instance().DoAttack(hit.bucket_id);
}

void BurnWatchManagerV2::Clear() {
    // Both are emptied, since FrameUpdate uses what it finds in the map without a check.
    for (auto& keys : burnsWatches_) keys.clear();
    damage_map_.clear();
}

void BurnWatchManagerV2::AddTo(StateDigest& digest) const {
    for (const auto& [key, burn] : damage_map_) {
        digest.AddAll(key.first, key.second, burn.end_frame, burn.damage);
    }
}

}  // namespace game
