#pragma once

#include <cstdint>

#include "base/concurrent_list.h"
#include "base/concurrent_ref_dictionary.h"
#include "base/singleton.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/loop/state_digest.h"

namespace game {

// All heroes on the field. The latest one acts first.
class BasicHeroManager : public tolvi::WorldSingleton<BasicHeroManager> {
  public:
    void Init() { is_init_ = true; }
    void Update();
    void Clear();
    void AddTo(StateDigest& digest) const;

    // A second one with the same id is left out.
    void RegisterSM(const engine::Shared<BasicHero>& hero);
    void UnRegisterSM(int32_t smid);
    // Null when it is not on the field. Hold the Shared while you call what may remove the hero.
    engine::Shared<BasicHero> GetHero(int32_t smid) const;
    // In the order in which they came.
    tolvi::FixedArray<int32_t> GetHeroes() const { return keys_.GetReadOnlyArray(); }

  private:
    bool is_init_ = false;
    tolvi::ConcurrentRefDictionary<int32_t, engine::Shared<BasicHero>> heroes_;
    tolvi::ConcurrentList<int32_t> keys_;
};

}  // namespace game
