#pragma once

#include <cstdint>

#include "engine/scene/scene_object.h"

namespace game {

class CharacterAnimController;

// A hero himself, on the lower edge of his place: he moves where there is a film of him, and else it's his
// painting.
class HeroFigure final : public engine::Component {
  public:
    // The one on this place, which gets it now if it has none.
    static HeroFigure& On(engine::SceneObject& place);

    // One who moves comes in. Whoever is there already stays as he is.
    void Show(int32_t skin);
    // He comes in again.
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
