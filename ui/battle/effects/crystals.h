#pragma once

#include <array>
#include <cstdint>
#include <optional>

#include "base/event.h"
#include "base/singleton.h"
#include "ui/battle/stage_part.h"

namespace game::EVENT_DEFINE {

EVENT(PVP_CRYSTAL_ON_HURT)  // the player's own, which has little left

}  // namespace game::EVENT_DEFINE

namespace game {

// What the crystal of a castle loses is seen above it, and its own side hears it; when little is left the
// screen turns red for a moment, and shortly before the end a sign warns. Where two sides fight, both have
// one, and a bar tells what is left of it. The crystal of a besieged castle cracks twice before it falls:
// then pieces fly off, and it stays smaller.
class Crystals final : public StagePart, public tolvi::WorldSingleton<Crystals> {
  public:
    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Follow(float seconds) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override;

  private:
    void Strike(bool is_blue_team, int32_t frames);
    void Hurt(bool is_blue_team, int32_t lost, float left);
    void ShowCracks(int32_t cracks);
    static void DrawBar(const StageFrame& frame, bool is_blue_team);
    void DrawWarning(const StageFrame& frame);

    std::array<std::optional<int32_t>, 2> last_hp_;  // of red and of blue
    std::optional<int32_t> cracks_;                  // that are seen
    float flash_ = 0;                                // seconds that are left of it
    std::optional<float> warns_;                     // seconds that are left of the sign; it comes once
};

}  // namespace game
