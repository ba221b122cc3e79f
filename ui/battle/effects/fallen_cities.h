#pragma once

#include <cstdint>
#include <vector>

#include "base/event.h"
#include "base/singleton.h"
#include "ui/battle/field/battle_field.h"
#include "ui/battle/stage_part.h"

namespace game {

namespace EVENT_DEFINE {

EVENT_FAMILY(JSKP_DITAI_LOCK_OR_SHOW)  // by pad, whose city can be reached now

}  // namespace EVENT_DEFINE

// Where the player's monsters attack cities, the crystals above their gates break with them. The pads of
// those that can't be reached yet are locked.
class FallenCities final : public StagePart, public tolvi::WorldSingleton<FallenCities> {
  public:
    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Follow(float seconds) override;
    void Draw(const StageFrame& frame) override;

  private:
    struct Pad {
        int32_t index;
        int32_t city;
        engine::Vec3 place;
    };

    std::vector<Pad> FreePads() const;
    void Break(int32_t city) const;
    void Unlock(int32_t city) const;
    int32_t CityOf(engine::Vec3 place) const;

    int32_t level_ = 0;
    int32_t standing_ = 0;  // cities; the last one falls first
    std::vector<Pad> pads_;
};

}  // namespace game
