#include "engine/render/gl.h"

#include "engine/core/error.h"
#include "engine/core/text.h"
#include "engine/render/texture.h"

namespace engine {

namespace {

// A row as the driver's copy has it: blue first, colours multiplied by opacity.
void Convert(const Pixel* from, int count, uint32_t* to) {
    for (const Pixel* const end = from + count; from != end; ++from, ++to) {
        const uint32_t a = from->a;
        *to = a == 0 ? 0
                     : (from->b * a + 127) / 255 | (from->g * a + 127) / 255 << 8 |
                           (from->r * a + 127) / 255 << 16 | a << 24;
    }
}

GLuint MakeShader(GLenum kind, std::string_view source) {
    const GLuint shader = glCreateShader(kind);
    if (!shader) Throw(ErrorKind::InvalidOperation, "nothing can be drawn before there is a host");
    const char* text = source.data();
    const auto size = static_cast<GLint>(source.size());
    glShaderSource(shader, 1, &text, &size);
    glCompileShader(shader);
    GLint compiled = 0;
    glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
    if (!compiled) {
        char problem[1024] = "";
        glGetShaderInfoLog(shader, sizeof problem, nullptr, problem);
        Throw(ErrorKind::Argument, Concat("shader: ", static_cast<const char*>(problem)));
    }
    return shader;
}

}  // namespace

void DeadNames::Delete() {
    if (!framebuffers.empty()) {
        glDeleteFramebuffers(static_cast<GLsizei>(framebuffers.size()), framebuffers.data());
        framebuffers.clear();
    }
    if (!textures.empty()) {
        glDeleteTextures(static_cast<GLsizei>(textures.size()), textures.data());
        textures.clear();
    }
}

GpuTexture::GpuTexture(std::shared_ptr<DeadNames> dead, int width, int height)
    : dead(std::move(dead)), width(width), height(height) {
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    // Blue first and no size named: so the software driver takes its quickest way through.
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_BGRA, GL_UNSIGNED_BYTE, nullptr);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

GpuTexture::~GpuTexture() {
    dead->textures.push_back(name);
    if (framebuffer) dead->framebuffers.push_back(framebuffer);
}

GLuint GpuTexture::Framebuffer() {
    if (!framebuffer) {
        glGenFramebuffers(1, &framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name, 0);
    }
    return framebuffer;
}

GpuTexture& TextureUploader::Upload(Texture& texture, const std::shared_ptr<DeadNames>& dead) {
    std::shared_ptr<GpuTexture>& gpu = texture.gpu_;
    Texture::Area& changed = texture.changed_;
    if (!gpu || gpu->dead != dead || gpu->height != texture.Height()) {
        gpu = std::make_shared<GpuTexture>(dead, texture.Width(), texture.Height());
        changed = {0, 0, texture.Width(), texture.Height()};
    }
    if (changed.x0 >= changed.x1) return *gpu;

    const int width = changed.x1 - changed.x0;
    std::vector<uint32_t> pixels(static_cast<size_t>(width) * (changed.y1 - changed.y0));
    uint32_t* row = pixels.data();
    for (int y = changed.y0; y < changed.y1; ++y, row += width) {
        Convert(&texture.image_.At(changed.x0, y), width, row);
    }
    glBindTexture(GL_TEXTURE_2D, gpu->name);
    glTexSubImage2D(GL_TEXTURE_2D, 0, changed.x0, changed.y0, width, changed.y1 - changed.y0, GL_BGRA,
                    GL_UNSIGNED_BYTE, pixels.data());
    gpu->has_small_versions = false;
    changed = {};
    return *gpu;
}

GLuint MakeProgram(std::string_view vertex, std::string_view fragment) {
    const GLuint program = glCreateProgram();
    for (const GLuint shader :
         {MakeShader(GL_VERTEX_SHADER, vertex), MakeShader(GL_FRAGMENT_SHADER, fragment)}) {
        glAttachShader(program, shader);
        glDeleteShader(shader);
    }
    glLinkProgram(program);
    GLint linked = 0;
    glGetProgramiv(program, GL_LINK_STATUS, &linked);
    if (!linked) {
        char problem[1024] = "";
        glGetProgramInfoLog(program, sizeof problem, nullptr, problem);
        Throw(ErrorKind::Argument, Concat("program: ", static_cast<const char*>(problem)));
    }
    return program;
}

}  // namespace engine
