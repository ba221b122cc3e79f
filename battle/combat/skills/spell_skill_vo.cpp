/*
 * Runs the events of one cast and keeps the unit sets they share. SpellSkillVO turns the battle's
 * frame into a frame of the cast and hands it to its events; each triggers once and then finishes,
 * unless the cast is cleared first.
 */
#include "battle/combat/skills/spell_skill_vo.h"

#include <algorithm>

#include "battle/combat/heroes/basic_hero_manager.h"
#include "engine/core/guard.h"

namespace game {

void FSkillEventInstance::Update(int32_t frame) {
    // Late frames still count: with start and end both 3, an update at frame 4 triggers and
    // finishes the event in one go.
    if (is_over_ || frame < config.start_frame) return;
    if (!has_triggered_) {
        // Set before the call, so OnTrigger isn't run a second time whatever happens inside it.
        has_triggered_ = true;
        engine::Guard("skill event", [&] { OnTrigger(); });
    }
    // What it did may have stopped the cast.
    if (is_over_ || frame < config.end_frame) return;
    is_over_ = true;
    engine::Guard("end of a skill event", [&] { OnFinish(); });
}

void FSkillEventInstance::Stop() {
    if (is_over_) return;
    // Set first, so a nested Stop returns at once and OnFinish no longer runs.
    is_over_ = true;
    OnStop();
}

engine::Shared<BasicHero> SpellSkillVO::hero() const {
    return BasicHeroManager::Instance().GetHero(hero_smid);
}

engine::PoolVector<int32_t> SpellSkillVO::GetSelectRange(int32_t id) const {
    const auto found = set_range_dict_.find(id);
    if (found == set_range_dict_.end()) return {};
    return {found->second->begin(), found->second->end()};
}

void SpellSkillVO::ClearSelectRange(int32_t id) {
    // Emptied as well as removed, because others may hold the same set.
    if (const auto removed = set_range_dict_.extract(id)) removed.mapped()->clear();
}

void SpellSkillVO::Update(int32_t current_frame) {
    for (const auto& event : time_line) event->Update(current_frame - skill_start_frame);
}

void SpellSkillVO::Clear() {
    for (const auto& event : time_line) event->Stop();
    for (const auto& [id, targets] : set_range_dict_) targets->clear();
    set_range_dict_.clear();
}

bool SpellSkillVO::IsOver() const {
    return std::all_of(time_line.begin(), time_line.end(), [](const auto& event) { return event->IsOver(); });
}

void SpellSkillVO::AddTo(StateDigest& digest) const {
    digest.AddAll(smid, skill_id, damage_scale_value, skill_start_frame, start_target_pos);
    for (const auto& event : time_line) digest.Add(event->IsOver());
    for (const auto& [id, targets] : set_range_dict_) {
        digest.Add(id);
        digest.AddList(*targets);
    }
}

}  // namespace game
