#pragma once

// For source files of this folder only.

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>
#include <memory>
#include <string_view>
#include <vector>

namespace engine {

class Texture;

// Names of the driver whose owners are gone. They die when the painter comes round to it, because an owner
// may go at any time, even after the window.
struct DeadNames {
    std::vector<GLuint> textures;
    std::vector<GLuint> framebuffers;

    void Delete();
};

// A picture in the driver's memory, 8 bits a channel, colours multiplied by opacity.
struct GpuTexture {
    GpuTexture(std::shared_ptr<DeadNames> dead, int width, int height);
    ~GpuTexture();
    GpuTexture(const GpuTexture&) = delete;

    // To draw into it.
    GLuint Framebuffer();

    std::shared_ptr<DeadNames> dead;
    GLuint name = 0;
    GLuint framebuffer = 0;
    int width;
    int height;
    bool has_small_versions = false;
};

// Brings the driver's copy of a texture up to date.
class TextureUploader {
  public:
    static GpuTexture& Upload(Texture& texture, const std::shared_ptr<DeadNames>& dead);
};

// Throws with the driver's words when a program is broken.
GLuint MakeProgram(std::string_view vertex, std::string_view fragment);

}  // namespace engine
