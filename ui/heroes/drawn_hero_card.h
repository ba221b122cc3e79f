#pragma once

#include <cstdint>

#include "ui/heroes/hero_face.h"

namespace game {

// A hero whom the player has just won: the card turns over, and there he is.
class DrawnHeroCard : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // Several turn one after the other.
    void SetData(int32_t skin, int place);

    Widget<SceneObject> back_gob;
    Widget<HeroFace> face;

  private:
    void Turn();
};

}  // namespace game
