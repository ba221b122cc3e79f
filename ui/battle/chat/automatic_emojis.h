#pragma once

#include <cstdint>
#include <vector>

#include "base/singleton.h"
#include "ui/battle/stage_part.h"

namespace game {

// Emojis for a moment that the player has chosen beforehand are sent by themselves. Robots who fight against
// him say something, too, and sometimes answer.
class AutomaticEmojis final : public StagePart, public tolvi::WorldSingleton<AutomaticEmojis> {
  public:
    // As the list of the player's choices has them.
    enum Moment : int32_t { begins, first_blood, bond, treasure, all_stars, nearly_won, moments };

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Follow(float seconds) override;
    void Clear() override { planned_.clear(); }

  private:
    void Send(int32_t moment);
    void HpChange();
    void HearEmoji(int32_t session_id, int32_t emoji, int32_t kind);
    void Plan(int32_t emoji);

    struct Planned {
        int32_t robot, emoji;
        float seconds;  // until then
    };
    std::vector<Planned> planned_;
    float rests_ = 0;  // seconds until the player may send the next one
    bool has_begun_ = false, is_nearly_won_ = false, is_nearly_lost_ = false;
};

}  // namespace game
