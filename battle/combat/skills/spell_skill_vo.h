#pragma once

#include <boost/container/flat_set.hpp>
#include <cstdint>
#include <memory>

#include "battle/loop/state_digest.h"
#include "config/records/skills.h"
#include "engine/core/pool.h"
#include "engine/core/ref.h"
#include "engine/math/fixed_vector.h"

namespace game {

class BasicHero;
class SpellSkillVO;

// One thing that a cast does: from its start frame to its end frame, or until the cast is stopped.
class FSkillEventInstance : public engine::Pooled {
  public:
    FSkillEventInstance(SpellSkillVO& owner, const SkillConfigActionVO& config)
        : Owner(owner), config(config) {}
    virtual ~FSkillEventInstance() = default;
    FSkillEventInstance(const FSkillEventInstance&) = delete;
    FSkillEventInstance& operator=(const FSkillEventInstance&) = delete;

    // In a frame of the cast.
    void Update(int32_t frame);
    // When it isn't over yet, whether or not it has begun.
    void Stop();
    bool IsOver() const { return is_over_; }

  protected:
    virtual void OnTrigger() = 0;
    virtual void OnFinish() {}
    virtual void OnStop() {}

    SpellSkillVO& Owner;
    const SkillConfigActionVO& config;  // a row of the table

  private:
    bool has_triggered_ = false;
    bool is_over_ = false;
};

// One use of a skill.
class SpellSkillVO : public engine::Pooled {
  public:
    using TargetIds = boost::container::flat_set<int32_t, std::less<int32_t>, engine::PoolAllocator<int32_t>>;
    using Targets = std::shared_ptr<TargetIds>;

    int32_t smid = 0;
    engine::PoolString skill_id;
    engine::Fixed damage_scale_value = 1;
    int32_t hero_smid = -1;
    int32_t player_session_id = 0;
    int32_t custom_target_id = 0;  // -1 none; 0 when it was aimed at a place
    int32_t skill_start_frame = 0;
    engine::FixedVec3 start_self_pos;
    engine::FixedVec3 start_target_pos;
    int32_t pos_target_id = -1;  // who stood there
    // In the order of the table. Events that are over stay until the cast is: one of them may be running.
    engine::PoolVector<std::unique_ptr<FSkillEventInstance>> time_line;

    // Null once it has left the field: the cast goes on, but does nothing that needs a hero.
    engine::Shared<BasicHero> hero() const;

    // Named sets of units, which some events fill and others hit. Whoever stores a set goes on changing it.
    engine::PoolVector<int32_t> GetSelectRange(int32_t id) const;  // a copy, by id: a hit may change the set
    void SetSelectRange(int32_t id, const Targets& targets) { set_range_dict_[id] = targets; }
    void ClearSelectRange(int32_t id);

    void Update(int32_t current_frame);
    // After this the spell does nothing any more.
    void Clear();
    bool IsOver() const;
    void AddTo(StateDigest& digest) const;

  private:
    engine::PoolMap<int32_t, Targets> set_range_dict_;
};

}  // namespace game
