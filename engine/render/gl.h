#pragma once

// For source files of this folder only.

#define GL_GLEXT_PROTOTYPES
#include <GL/glcorearb.h>
#include <memory>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/render/film_frame.h"
#include "engine/render/texture.h"

namespace engine {

// From now on calls of this context that the driver refuses are in the log.
void LogRefusedCalls();

// Names of the driver whose owners are gone. They die when the painter comes round to it, because an owner
// may go at any time, even after the window.
class DeadNames {
  public:
    using Deleter = void (*)(GLsizei count, const GLuint* names);

    void Add(Deleter deleter, GLuint name) {
        if (name) names_.emplace_back(deleter, name);
    }
    void Delete();

    // Those of the context in use, as its host says. All who draw there share them, and with them what they
    // have sent to the driver.
    static std::shared_ptr<DeadNames>& Current();

  private:
    std::vector<std::pair<Deleter, GLuint>> names_;
};

// A picture in the driver's memory: 8 bits a channel, colours multiplied by opacity. Or a table of numbers
// for shaders: four 16-bit floats a texel.
struct GpuTexture {
    GpuTexture(std::shared_ptr<DeadNames> dead, int width, int height,
               TextureKind kind = TextureKind::Picture);
    GpuTexture() = default;  // asks for no driver yet, and shows nothing but a frame
    ~GpuTexture();
    GpuTexture(const GpuTexture&) = delete;

    // To draw into it, with a depth buffer or without.
    GLuint Framebuffer();
    GLuint DepthFramebuffer();

    std::shared_ptr<const FilmFrame> frame;  // of a film, that is to take the place of all there is
    std::shared_ptr<DeadNames> dead;
    GLuint name = 0;
    GLuint framebuffer = 0;
    GLuint depth_framebuffer = 0;
    GLuint depth_buffer = 0;
    int width = 0;
    int height = 0;
};

// Brings the driver's copy of a texture up to date.
class TextureUploader {
  public:
    static GpuTexture& Upload(Texture& texture, const std::shared_ptr<DeadNames>& dead);
    // For who draws all of it anew, there and not here.
    static GpuTexture& DrawOver(Texture& texture, const std::shared_ptr<DeadNames>& dead);
    static void Show(Texture& texture, std::shared_ptr<const FilmFrame> frame);
};

// A buffer that shaders read as a row of texels. Goes with the context.
class TexelBuffer {
  public:
    // What the smallest buffer that a driver may have holds: so many bytes.
    static constexpr size_t most_bytes = 65536 * 16;

    // 16 bytes a texel: GL_RGBA32F or GL_RGBA32UI.
    explicit TexelBuffer(GLenum format);
    ~TexelBuffer();
    TexelBuffer(const TexelBuffer&) = delete;

    // New content, of which parts may follow.
    void Fill(const void* content, size_t size);
    void FillPart(size_t at, const void* content, size_t size);
    void Use(GLenum texture_unit) const;

  private:
    GLuint buffer_ = 0;
    GLuint texture_ = 0;
};

// An index buffer for the vertex array that is bound: two triangles for each four vertices, of which the
// second is to the right of the first, and the third above it.
GLuint MakeQuadCorners(size_t quads);

// Throws with the driver's words when a program is broken.
GLuint MakeProgram(std::string_view vertex, std::string_view fragment);

}  // namespace engine
