/*
 * Keeps the picture that a host draws into, and before each frame makes the host's context and its
 * list of dead names the current ones. Resize creates the picture, so it has to come before
 * whatever uses it, and again after DropPicture.
 */
#include "engine/render/host.h"

#include "engine/render/gl.h"

namespace engine {

Host::Host() = default;
Host::~Host() = default;

int Host::Width() const {
    return picture_->width;
}
int Host::Height() const {
    return picture_->height;
}

void Host::BeginFrame(DepthBuffer depth) {
    UseContext();
    DeadNames::Current() = picture_->dead;
    const GLuint framebuffer =
        depth == DepthBuffer::With ? picture_->DepthFramebuffer() : picture_->Framebuffer();
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
}

Image Host::Capture() {
    BeginFrame();
    Image image(Width(), Height());
    glReadPixels(0, 0, image.width, image.height, GL_RGBA, GL_UNSIGNED_BYTE, image.pixels.data());
    // Opacity means nothing on a screen.
    for (Pixel& pixel : image.pixels) pixel.a = 255;
    return image;
}

void Host::Resize(int width, int height) {
    // The new picture takes over the old one's list, so names left there still belong to the right
    // context.
    DeadNames::Current() = picture_ ? picture_->dead : std::make_shared<DeadNames>();
    picture_ = std::make_unique<GpuTexture>(DeadNames::Current(), width, height);
}

void Host::DropPicture() {
    picture_.reset();
}

unsigned Host::PictureFramebuffer() {
    return picture_->Framebuffer();
}

}  // namespace engine
