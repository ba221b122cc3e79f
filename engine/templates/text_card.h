#pragma once

#include "engine/ui/area.h"

namespace engine {

// Makes its object as high as the text on it needs: the one that fills it, less what is kept free around it.
// With Area::SetFit.
class TextCard final : public Component, public Measured {
  public:
    Vec2 NaturalSize(float width) override;
};

}  // namespace engine
