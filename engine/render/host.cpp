#include "engine/render/host.h"

#include "engine/render/gl.h"

namespace engine {

Image Host::Capture() const {
    Image image(Width(), Height());
    glPixelStorei(GL_PACK_ALIGNMENT, 1);
    glReadPixels(0, 0, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    // What shows through is black.
    for (Pixel& pixel : image.pixels) pixel.a = 255;
    return image;
}

}  // namespace engine
