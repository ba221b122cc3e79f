#pragma once

#include <cstdint>
#include <string_view>

#include "base/cell.h"
#include "base/lazy_state_machine.h"
#include "base/ts_path.h"
#include "engine/core/ref.h"
#include "engine/math/fixed_vector.h"

namespace game {

struct PetDataVO;

// The pet of a player: it stands at its place, and walks where it is sent ("SEND_PET_MOVE"). What it does for
// the heroes are buffs and triggers of the player.
class BasicPet : public tolvi::LazyStateMachine, public engine::Referable {
  public:
    static constexpr std::string_view PET_STATE_WALK = "PET_STATE_WALK";  // path
    static constexpr std::string_view PET_STATE_INIT = "PET_STATE_INIT";
    static constexpr std::string_view PET_STATE_IDLE = "PET_STATE_IDLE";
    static constexpr engine::Fixed move_speed = 3;  // map units a second

    void Construct(int32_t player_session_id, int32_t pet_id, bool is_blue);

    int32_t pet_id = 0;
    bool is_blue_team = true;
    const PetDataVO* petConfigData = nullptr;
    tolvi::Cell<engine::FixedVec2> pet_pos2d;

    void OnRegister() override;
    void Clear() override;

    // A pet that walks already goes on without a stop.
    void DoMove(const tolvi::navmesh::TSPath& path);
    void PlayAnimation(int32_t animation_id) const;
};

}  // namespace game
