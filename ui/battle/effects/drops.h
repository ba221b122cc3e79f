#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <vector>

#include "base/singleton.h"
#include "engine/math/vector.h"
#include "ui/battle/stage_part.h"

namespace game {

// What falls from enemies. It pops out, lies there for a moment, and flies to where the player's screens
// count it.
class Drops final : public StagePart, public tolvi::WorldSingleton<Drops> {
  public:
    enum class Kind : uint8_t {
        Coin,
        Equipment,
        Offer,  // several items, of which the player takes one
        Alchemy,
        Anima,
        Count
    };

    void Add(Kind kind, engine::Vec3 from, int32_t quality);
    // The pixel to which they fly. Without one items fade where they lie, and gold isn't seen at all: in such
    // a battle it buys nothing.
    void SetGoal(Kind kind, std::optional<engine::Vec2> pixel) { goals_[static_cast<size_t>(kind)] = pixel; }
    bool HasGoal(Kind kind) const { return goals_[static_cast<size_t>(kind)].has_value(); }

    void Enter(const StageStart& start, engine::SceneObject& root) override;
    void Draw(const StageFrame& frame) override;
    void Clear() override { drops_.clear(); }

  private:
    struct Drop {
        Kind kind;
        engine::Color color;
        engine::Vec3 from;
        engine::Vec3 to;
        bool waits = false;  // where it lies, for the end of the fight
        float seconds = 0;   // since it fell
    };
    void LetGo();
    // False when the drop is gone.
    bool DrawOne(const StageFrame& frame, const Drop& drop) const;

    std::vector<Drop> drops_;
    std::array<std::optional<engine::Vec2>, static_cast<size_t>(Kind::Count)> goals_;
    uint32_t count_ = 0;  // so far: each falls in another direction
};

}  // namespace game
