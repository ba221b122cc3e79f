#pragma once

#include <cstdint>

#include "base/singleton.h"
#include "battle/combat/heroes/basic_hero.h"
#include "battle/combat/heroes/state_machines.h"
#include "battle/loop/state_digest.h"

namespace game {

// All heroes on the field.
class BasicHeroManager : public StateMachines<BasicHero>, public tolvi::WorldSingleton<BasicHeroManager> {
  public:
    // Null when it is not on the field. Hold the Shared while you call what may remove the hero.
    engine::Shared<BasicHero> GetHero(int32_t smid) const { return Find(smid); }
    // In the order in which they came.
    tolvi::FixedArray<int32_t> GetHeroes() const { return Ids(); }

    void AddTo(StateDigest& digest) const {
        for (const int32_t smid : GetHeroes()) {
            if (const engine::Shared<BasicHero> hero = GetHero(smid)) hero->AddTo(digest);
        }
    }
};

}  // namespace game
