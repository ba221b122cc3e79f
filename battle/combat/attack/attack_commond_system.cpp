/*
 * Collects hits during a tick and resolves them together. DoAttack either queues a command or adds
 * it to one of its kind that waits already, and FrameUpdate resolves the queue. A command goes
 * back to the pool once it is merged or resolved. Init has to come first, since until then
 * DoAttack and FrameUpdate do nothing.
 */
#include "battle/combat/attack/attack_commond_system.h"

#include <utility>

#include "battle/combat/attack/hit_resolution.h"
#include "battle/loop/delay_frame_manager.h"
#include "engine/core/guard.h"

namespace game {

void AttackCommondSystem::Init() {
    Clear();
    init_finish_ = true;
}

void AttackCommondSystem::Clear() {
    init_finish_ = false;
    queue_.clear();
    merger_.Clear();
    pool_.Clear();
}

AttackCommond& AttackCommondSystem::CreateAttackCommond(const AttackCommond& values) {
    AttackCommond& commond = pool_.Spawn();
    const int32_t id = commond.bucket_id;
    // The copy overwrites the id too, so it is saved before and put back. With a foreign id the
    // wrong slot would be returned later.
    commond = values;
    commond.bucket_id = id;
    return commond;
}

void AttackCommondSystem::DoAttack(int32_t bucket_id, int32_t damage_frame) {
    if (!init_finish_) return;
    DelayFrameManager::Instance().AddAction(
        damage_frame, [bucket_id] { AttackCommondSystem::Instance().DoAttack(bucket_id); });
}

void AttackCommondSystem::DoAttack(int32_t bucket_id) {
    if (!init_finish_) return;
    const AttackCommond& hit = GetAttackCommond(bucket_id);
    bool is_new = false;
    const HitMerger::Entry& waiting = merger_.FindOrAdd(hit, is_new);
    if (is_new) {
        queue_.push_back(bucket_id);
        return;
    }
    // What a hit causes while it is resolved may be a hit of the same kind. That one is lost: a trigger that
    // answers damage with damage would never end.
    if (!waiting.is_resolved) {
        AttackCommond& sum = GetAttackCommond(waiting.bucket_id);
        // Hits of 10, 10 and 15 become one with damage 35 and count 3.
        sum.damage += hit.damage;
        sum.count += hit.count;
    }
    ReturnCommond(bucket_id);
}

// What is caused meanwhile waits for the next tick.
void AttackCommondSystem::FrameUpdate() {
    if (!init_finish_) return;
    // After the swap a hit caused in the loop is pushed to the other vector, so the iteration
    // stays valid.
    std::swap(queue_, resolving_);
    for (const int32_t bucket_id : resolving_) {
        const AttackCommond hit = GetAttackCommond(bucket_id);
        // Marked before it is resolved, so that a hit of its kind that it causes is dropped and
        // not added to a sum already read.
        merger_.MarkResolved(hit);
        engine::Guard("hit", [&] { ResolveHit(hit); });
        ReturnCommond(bucket_id);
    }
    resolving_.clear();
    merger_.Clear();
}

void AttackCommondSystem::AddTo(StateDigest& digest) const {
    digest.AddList(queue_);
    for (const AttackCommond* hit : pool_.Spawned()) {
        digest.AddAll(hit->bucket_id, hit->target_smid, hit->hero_smid, hit->type_value, hit->damage,
                      hit->count);
    }
}

}  // namespace game

INSTANCE(game::AttackCommondSystem)
