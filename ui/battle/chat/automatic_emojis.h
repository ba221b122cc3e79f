#pragma once

#include <cstdint>

#include "base/singleton.h"
#include "ui/battle/stage_part.h"

namespace game {

// Emojis that the player has chosen beforehand for some moments of his battles are sent by themselves.
class AutomaticEmojis final : public StagePart, public tolvi::WorldSingleton<AutomaticEmojis> {
  public:
    // Each moment's emoji stands at this place in the list of the player's choices.
    enum Moment : int32_t { begins, first_blood, bond, treasure, all_stars, nearly_won };

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Follow(float seconds) override;

  private:
    void Send(int32_t moment);
    void HpChange();

    float rests_ = 0;  // seconds until the next one may follow
    bool has_begun_ = false, is_nearly_won_ = false;
};

}  // namespace game
