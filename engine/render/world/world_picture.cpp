/*
 * Makes a texture of the given size without pixels in memory and gives the eye the same size to
 * look through.
 */
#include "engine/render/world/world_picture.h"

#include <utility>

namespace engine {

WorldPicture::WorldPicture(int width, int height) {
    Image without_pixels;  // only the driver has them
    without_pixels.width = width;
    without_pixels.height = height;
    shown_ = std::make_unique<Texture>(std::move(without_pixels));
    eye.picture = {static_cast<float>(width), static_cast<float>(height)};
}

}  // namespace engine
