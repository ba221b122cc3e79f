#pragma once

#include <cstdint>
#include <memory>

#include "battle/combat/buffs/buff_manager_v2.h"
#include "engine/core/pool.h"
#include "engine/core/ref.h"

namespace game {

class BasicHero;

// An area that gives its buff to whoever is inside, for as long as they stay and their caster exists. One for
// enemies hears of them from the collision world. One for heroes looks at them when they come to the field:
// they stand still.
class BuffWatcherV2 : public engine::Pooled {
  public:
    explicit BuffWatcherV2(const AddRangeBuffVO& buff);
    BuffWatcherV2(const BuffWatcherV2&) = delete;
    BuffWatcherV2& operator=(const BuffWatcherV2&) = delete;

    int32_t SMID() const { return smid_; }
    // Takes its buffs back.
    void Clear();

  private:
    void WatchHeroes();
    void WatchEnemies();
    void HeroInBattleGround(engine::Ref<BasicHero> hero);
    void HeroOutBattleGround(engine::Ref<BasicHero> hero);
    void OnCollision(int32_t target_smid);
    void OnSeparation(int32_t target_smid);

    const int32_t smid_;
    AddRangeBuffVO buff_;
    bool is_blue_team_ = false;
};

class BuffWatchManagerV2 {
  public:
    void AddRangeBuff(const AddRangeBuffVO& buff);
    // All areas of this caster.
    void RemoveRangeBuff(int32_t source_id);
    void Clear();
    void AddTo(StateDigest& digest) const;

  private:
    engine::PoolMap<int32_t, std::unique_ptr<BuffWatcherV2>> buff_watcher_dict_;        // by id
    engine::PoolMap<int32_t, engine::PoolSet<int32_t>> buff_caster_combat_buff_watch_;  // ids by caster
};

}  // namespace game
