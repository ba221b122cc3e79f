#pragma once

#include "engine/math/vector.h"

namespace engine {

class Texture;

// The middle of a picture that has the shape of a place with this size: of all of it, or of a part.
Rect PartFor(Vec2 size, const Texture& picture, const Rect& part = {0, 0, 1, 1});

// Where all of a picture with so many texels is seen: as large as the place allows, and on its lower edge.
Rect PlaceOfWhole(Vec2 size, Vec2 texels);

}  // namespace engine
