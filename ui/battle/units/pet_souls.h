#pragma once

#include <cstdint>
#include <set>

#include "base/event.h"
#include "base/singleton.h"
#include "ui/battle/stage_part.h"

namespace game::EVENT_DEFINE {

// Raised for the player who touches the place where the soul of a pet waits; true on the blue side.
EVENT_FAMILY(CLICK_SOUL_PLAY_ACTION, bool)

}  // namespace game::EVENT_DEFINE

namespace game {

// The actions of pets' souls besides walking and fighting: they call others, strike the crystal before they
// fall, and leap for joy when their owner touches them.
class PetSouls final : public StagePart, public tolvi::WorldSingleton<PetSouls> {
  public:
    static void Touch(engine::Vec3 ground);

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Follow(float seconds) override;
    void Exit() override;

  private:
    void PlayShowAnimation(bool is_blue_team);

    std::set<int32_t> heard_;  // players whose events it hears
};

}  // namespace game
