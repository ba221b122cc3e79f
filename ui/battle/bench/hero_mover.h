#pragma once

#include <cstdint>
#include <vector>

#include "engine/scene/component.h"
#include "ui/battle/field/battle_field.h"

namespace game {

// Before the enemies come, the player pulls his heroes from pad to pad, also in place of each other, and back
// to the bench. For the battle they are taken back and placed anew. On the object of a hud with a bench.
class HeroMover final : public engine::Component {
  public:
    void OnStep() override;
    void OnHide() override { End(); }

  private:
    struct Move {
        int32_t skin;
        int32_t pad;
        bool casts_by_itself;
        std::vector<int32_t> worn;  // items, by smid
    };

    void Follow(engine::Vec2 point);
    void Drop(engine::Vec2 point);
    void End();
    bool MayStandOn(const BattleField::Pad& pad) const;
    void MoveTo(int32_t pad);
    // Who stands again puts on what he wore, which lies in the backpack until then, and casts as he did.
    void RestoreArrived();

    int32_t held_ = -1;  // smid of the hero below the finger
    int32_t skin_ = -1, pad_ = -1;
    bool is_lifted_ = false;
    engine::Vec2 pressed_at_;
    std::vector<Move> arriving_;
    double arrive_until_ = 0;  // seconds of the runtime
};

}  // namespace game
