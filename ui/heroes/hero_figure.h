#pragma once

#include <cstdint>

#include "engine/scene/scene_object.h"

namespace game {

class CharacterAnimController;

// A hero who stands on the lower edge of his place: a film if there is one of him, else his painting.
class HeroFigure final : public engine::Component {
  public:
    // The figure on this place; it's added if there is none.
    static HeroFigure& On(engine::SceneObject& place);

    // Shows a hero, who comes in if he is in a film. Does nothing when he is there already.
    void Show(int32_t skin);
    // Lets the hero come in again.
    void Enter(int32_t skin) {
        skin_ = 0;
        Show(skin);
    }
    bool Moves() const { return moves_; }
    bool IsIdle() const;  // has come in, and strikes no more
    bool HasShot() const;
    bool CanStrike() const { return HasShot() && IsIdle(); }
    void Strike();

    void OnCreate() override;
    void OnHide() override { skin_ = 0; }

  private:
    void ShowPainting();

    int32_t skin_ = 0;
    bool moves_ = false;
    engine::Ref<engine::SceneObject> painting_, film_;
    engine::Ref<CharacterAnimController> controller_;
};

}  // namespace game
