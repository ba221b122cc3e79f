#pragma once

#include <cstdint>

#include "ui/heroes/hero_face.h"

namespace game {

// A hero whom the player has just won: his card turns over and shows him.
class DrawnHeroCard : public BasicUIScreen {
  public:
    void ListFields(engine::FieldList& list) override;

    // With several cards, `place` makes them turn one after the other.
    void SetData(int32_t skin, int place);

    Widget<SceneObject> back_gob;
    Widget<HeroFace> face;

  private:
    void Turn();
};

}  // namespace game
