#pragma once

#include <memory>

#include "engine/core/ref.h"
#include "engine/render/texture.h"
#include "engine/render/world/draw_queue.h"
#include "engine/render/world/eye.h"

namespace engine {

// Something in the world as a texture, which widgets show like any other: a landscape behind a screen, a map.
//
//     picture.world.DrawStill(mesh, material, instances);
//     picture.eye.place = {0, 20, -20};
//     Display::Current().DrawPicture(picture);  // in this frame, below all overlays
class WorldPicture final : public Referable {
  public:
    // In pixels.
    WorldPicture(int width, int height);

    DrawQueue world;  // what is to be seen; forgotten as soon as it's drawn
    Eye eye;

    // Nothing sensible until it has been drawn.
    Texture& Shown() const { return *shown_; }

  private:
    friend class WorldDrawer;

    std::unique_ptr<Texture> shown_;
    std::shared_ptr<struct StillWorld> still_;
};

}  // namespace engine
