#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "base/singleton.h"
#include "engine/math/fixed_vector.h"
#include "ui/battle/stage_part.h"

namespace game {

// Where enemies come through: gates shine while they are open, and so does the portal of a boss that sends
// others into the field.
class Portals final : public StagePart, public tolvi::WorldSingleton<Portals> {
  public:
    size_t OpenCount() const;

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override;

  private:
    void OpenGates(int32_t frames);
    void OpenGatesOf(bool is_blue_team, int32_t frames);
    void Open(size_t gate, float seconds);
    void ShowDoorEffect(int32_t owner, engine::FixedVec3 place);
    void HideDoorEffect(int32_t owner, engine::FixedVec3 place);

    std::vector<float> gates_;             // seconds that each stays open
    std::map<int32_t, engine::Vec3> own_;  // by the player whose boss it is
    float shone_ = 0;                      // seconds
};

}  // namespace game
