#pragma once

#include "engine/ui/area.h"

namespace engine {

// Makes its object as high as the text, list or column that fills it needs, with what is kept free around it.
// What scrolls has to where the screen ends. With Area::SetFit.
class TextCard final : public Component, public Measured {
  public:
    Vec2 NaturalSize(float width) override;
};

}  // namespace engine
