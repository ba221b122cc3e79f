#pragma once

#include <optional>

#include "base/singleton.h"
#include "battle/loop/mode_family.h"
#include "ui/battle/stage_part.h"

namespace game {

// Lights that run from the card that the player has taken to the pad that his line-up has for that hero, and
// a sign over it. Whoever holds something tells by ARROWGUIDE_START_POS and its like (tutorial_events.h).
class ArrowGuideManager final : public StagePart, public tolvi::WorldSingleton<ArrowGuideManager> {
  public:
    void Enter(const StageStart& start, engine::SceneObject&) override {
        if (IsMode(start.battle.game_mode, ModeFamily::gve | ModeFamily::endless)) RegisterEvent();
    }
    void Draw(const StageFrame& frame) override;
    void Clear() override { way_.reset(); }
    void Exit() override { UnRegisterEvent(); }

    bool IsShown() const { return way_.has_value(); }

  private:
    struct Way {
        engine::Vec3 from, to;
        engine::Ref<engine::SceneObject> widget = nullptr;  // begins there, wherever that is
    };

    void RegisterEvent();
    void UnRegisterEvent();

    std::optional<Way> way_;
    float seconds_ = 0;
};

}  // namespace game
