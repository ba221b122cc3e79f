#pragma once

#include <cstdint>

#include "base/singleton.h"
#include "battle/combat/heroes/basic_pet.h"
#include "battle/combat/heroes/state_machines.h"

namespace game {

// The pets of the players, by session id. Towers and stones have none.
class PetManager : public StateMachines<BasicPet>, public tolvi::WorldSingleton<PetManager> {
  public:
    engine::Shared<BasicPet> GetPet(int32_t player_session_id) const { return Find(player_session_id); }
    tolvi::FixedArray<int32_t> GetPets() const { return Ids(); }
};

}  // namespace game
