#pragma once

#include <cstdint>
#include <string_view>

#include "battle/loop/state_digest.h"
#include "engine/core/pool.h"
#include "engine/math/fixed_vector.h"

namespace game {

class BasicHero;
struct BulletConfigVO;

// What a hero does again and again by itself. Each emitter is removed by the id of its owner; several may
// have the same one.
struct EmitterStart {
    int32_t owner_smid = 0;
    int32_t hero_smid = 0;
    engine::FixedVec3 start_pos;
    int32_t interval = 0;  // frames between two shots, less one
    int32_t target_count = 0;
    int32_t shot_type = 0;  // 0: all at the first target
};

// The emitters of a player, which act from the second tick on. They end with their time or their last shot,
// and when the hero leaves.
class EmitterManager {
  public:
    void Init(int32_t session_id);
    void FrameUpdate();
    void Clear();
    void AddTo(StateDigest& digest) const;

    // At the next tick. One that was made since the last tick is not known yet, and goes on.
    void RemoveEmitter(int32_t smid) { remove_set_.insert(smid); }

  protected:
    struct Shot {
        int32_t smid;  // for the screens
        engine::FixedVec3 start_pos;
    };
    struct Emitter {
        EmitterStart start;
        int32_t dead_time = -1;  // frame; -1 never
        bool is_counted = false;
        int32_t shots_left = 0;  // when they are counted
        engine::PoolString skill_id{};
        const BulletConfigVO* bullet = nullptr;
        int32_t skill_damage_id = -1;
        engine::PoolVector<Shot> shots{};  // of a volley, when each has a start of its own
        int32_t last_time = -1;            // frame
        bool is_over = false;
    };

    ~EmitterManager() = default;
    void Add(Emitter emitter);
    int32_t SessionId() const { return session_id_; }

  private:
    void Tick(Emitter& emitter, BasicHero& hero, int32_t now) const;
    void ShootVolley(Emitter& emitter, BasicHero& hero) const;
    virtual bool CanShootAtFirst(const BasicHero& hero) const = 0;
    // The shot of this index in its volley. Answers whether it counts as one.
    virtual bool Shoot(const Emitter& emitter, BasicHero& hero, int32_t index, int32_t target) const = 0;

    bool init_finish_ = false;
    int32_t session_id_ = 0;
    engine::PoolVector<Emitter> emitters_;
    engine::PoolVector<Emitter> need_add_;
    engine::PoolSet<int32_t> remove_set_;
};

// Runs a skill action on the targets, and shows a bullet that flies there.
class BulletEmitterManager final : public EmitterManager {
  public:
    // Until that frame; -1 for ever.
    void AddBulletTimeEmitter(const EmitterStart& start, int32_t skill_damage_id,
                              const BulletConfigVO* bullet, int32_t dead_time);
    void AddBulletCountEmitter(const EmitterStart& start, int32_t skill_damage_id,
                               const BulletConfigVO* bullet, int32_t bullet_count);

  private:
    bool CanShootAtFirst(const BasicHero& hero) const override;
    bool Shoot(const Emitter& emitter, BasicHero& hero, int32_t index, int32_t target) const override;
};

// Casts a skill at the targets.
class SkillEmitterManager final : public EmitterManager {
  public:
    void AddSkillTimeEmitter(const EmitterStart& start, std::string_view skill_id, int32_t dead_time);
    void AddSkillCountEmitter(const EmitterStart& start, std::string_view skill_id, int32_t skill_count);

  private:
    bool CanShootAtFirst(const BasicHero&) const override { return true; }
    bool Shoot(const Emitter& emitter, BasicHero& hero, int32_t index, int32_t target) const override;
};

}  // namespace game
