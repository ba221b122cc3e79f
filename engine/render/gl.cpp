/*
 * Wraps the OpenGL objects that drawing needs: textures with framebuffers, buffers of texels, quad
 * indices and shader programs. TextureUploader keeps a texture's GpuTexture in step with its
 * pixels, sends just the changed area of a picture, and starts anew when the DeadNames list
 * differs, since that list stands for a context. A GpuTexture that goes makes no driver call but
 * leaves its names in its list, for Delete to remove later. Show also works without a context, as
 * it merely stores a film frame that the next Upload sends.
 */
#include "engine/render/gl.h"

#include <algorithm>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/render/texture.h"

namespace engine {

namespace {

// A row as the driver's copy has it: blue first, colours multiplied by opacity.
void Convert(const Pixel* from, int count, uint32_t* to) {
    for (const Pixel* const end = from + count; from != end; ++from, ++to) {
        // Adding 127 rounds to the nearest: red 200 at opacity 128 gives 25727 / 255 = 100.
        // Division binds tighter than the shift, so each channel is finished before it moves to
        // its byte.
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
    // The length is passed along because a string_view need not end with a zero.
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

void LogRefusedCalls() {
    // Everything is switched off first and errors back on after that; the other way round nothing
    // would be reported.
    glDebugMessageControl(GL_DONT_CARE, GL_DONT_CARE, GL_DONT_CARE, 0, nullptr, GL_FALSE);
    glDebugMessageControl(GL_DONT_CARE, GL_DEBUG_TYPE_ERROR, GL_DONT_CARE, 0, nullptr, GL_TRUE);
    glDebugMessageCallback([](GLenum, GLenum, GLuint, GLenum, GLsizei, const GLchar* problem,
                              const void*) { LogWarning("the driver refuses a call: ", problem); },
                           nullptr);
    glEnable(GL_DEBUG_OUTPUT);
}

std::shared_ptr<DeadNames>& DeadNames::Current() {
    // Handed out by reference, so that a host can put its own list in place when it begins a
    // frame.
    static std::shared_ptr<DeadNames> current = std::make_shared<DeadNames>();
    return current;
}

void DeadNames::Delete() {
    // The context these names came from must be in use: they are plain numbers, and in another
    // context the same number may be a living object.
    for (const auto& [deleter, name] : names_) deleter(1, &name);
    names_.clear();
}

GpuTexture::GpuTexture(std::shared_ptr<DeadNames> dead, int width, int height, TextureKind kind)
    : dead(std::move(dead)), width(width), height(height) {
    // The texture stays bound afterwards, and its content is undefined until something is uploaded
    // or drawn.
    glGenTextures(1, &name);
    glBindTexture(GL_TEXTURE_2D, name);
    if (kind == TextureKind::Picture) {
        // Blue first and no size named: so the software driver takes its quickest way through.
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, width, height, 0, GL_BGRA, GL_UNSIGNED_BYTE, nullptr);
    } else {
        glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA16F, width, height, 0, GL_RGBA, GL_HALF_FLOAT, nullptr);
    }
    // Tables must give shaders the stored numbers, not blends of neighbours. The filter has to be
    // set in any case: the default one expects mipmaps, and without them the texture would count
    // as incomplete.
    const GLint filter = kind == TextureKind::Picture ? GL_LINEAR : GL_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

GpuTexture::~GpuTexture() {
    // One made without a driver has no list, and no names to give back. For the others, Add drops
    // the zeros of framebuffers that were never asked for.
    if (!dead) return;
    dead->Add(glDeleteTextures, name);
    dead->Add(glDeleteFramebuffers, framebuffer);
    dead->Add(glDeleteFramebuffers, depth_framebuffer);
    dead->Add(glDeleteRenderbuffers, depth_buffer);
}

GLuint GpuTexture::Framebuffer() {
    // Made on first use. Only that first call leaves it bound, so callers have to bind the result
    // themselves.
    if (!framebuffer) {
        glGenFramebuffers(1, &framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name, 0);
    }
    return framebuffer;
}

// One of its own: with a depth buffer the software driver draws flat things several times slower.
GLuint GpuTexture::DepthFramebuffer() {
    if (!depth_framebuffer) {
        glGenRenderbuffers(1, &depth_buffer);
        glBindRenderbuffer(GL_RENDERBUFFER, depth_buffer);
        glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH_COMPONENT24, width, height);
        glGenFramebuffers(1, &depth_framebuffer);
        glBindFramebuffer(GL_FRAMEBUFFER, depth_framebuffer);
        glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, name, 0);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_RENDERBUFFER, depth_buffer);
    }
    return depth_framebuffer;
}

void TextureUploader::Show(Texture& texture, std::shared_ptr<const FilmFrame> frame) {
    // The texture's own pixels are let go and nothing is marked as changed, so the frame is the
    // sole source for the next upload. A frame that still waits there is replaced and never
    // reaches the driver.
    texture.image_.pixels = {};
    texture.image_.width = frame->width;
    texture.image_.height = frame->height;
    texture.changed_ = {};
    ++texture.revision_;
    if (!texture.gpu_) texture.gpu_ = std::make_shared<GpuTexture>();
    texture.gpu_->frame = std::move(frame);
}

void ShowFrame(Texture& texture, std::shared_ptr<const FilmFrame> frame) {
    TextureUploader::Show(texture, std::move(frame));
}

GpuTexture& TextureUploader::Upload(Texture& texture, const std::shared_ptr<DeadNames>& dead) {
    std::shared_ptr<GpuTexture>& gpu = texture.gpu_;
    Texture::Area& changed = texture.changed_;
    if (gpu && gpu->frame) {
        // Moving it out empties the field, so the frame is sent once. The local pointer also keeps
        // it alive when `gpu` is replaced just below.
        const std::shared_ptr<const FilmFrame> frame = std::move(gpu->frame);
        // A GpuTexture made by Show has no list yet, so it always ends up here and gets a real one
        // of the frame's size.
        if (gpu->dead != dead || gpu->width != frame->width || gpu->height != frame->height)
            gpu = std::make_shared<GpuTexture>(dead, frame->width, frame->height);
        glBindTexture(GL_TEXTURE_2D, gpu->name);
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, frame->width, frame->height, GL_BGRA, GL_UNSIGNED_BYTE,
                        frame->pixels.data());
        return *gpu;
    }
    // Storage in the driver has a fixed size, so a texture that has grown in height needs a new
    // one, and then all of it counts as changed.
    if (!gpu || gpu->dead != dead || gpu->height != texture.Height()) {
        gpu = std::make_shared<GpuTexture>(dead, texture.Width(), texture.Height(), texture.Kind());
        changed = {0, 0, texture.Width(), texture.Height()};
    }
    // An empty area means that the driver's copy is up to date.
    if (changed.x0 >= changed.x1) return *gpu;

    glBindTexture(GL_TEXTURE_2D, gpu->name);
    // Tables go as a whole, however small the change.
    if (texture.Kind() == TextureKind::Numbers) {
        glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, texture.Width(), texture.Height(), GL_RGBA, GL_HALF_FLOAT,
                        texture.numbers_.data());
        changed = {};
        return *gpu;
    }
    // Pixels are dropped after a file's upload and by Show, so a new driver copy may find none.
    // The blank image gives the loop below something to read.
    if (texture.image_.pixels.empty()) {
        LogWarning("Another window can't have a picture whose pixels are gone");
        texture.image_ = Image(texture.Width(), texture.Height());
    }
    // In strips that the processor's cache holds: new memory for a whole picture costs more than its pixels.
    constexpr int strip_pixels = 64 * 1024;
    static std::vector<uint32_t> strip;
    const int width = changed.x1 - changed.x0;
    // A width of 1024 gives strips of 64 rows. An area wider than a strip goes row by row, which
    // is why the buffer is at least `width` long.
    const int most_rows = std::max(1, strip_pixels / width);
    strip.resize(static_cast<size_t>(std::max(strip_pixels, width)));
    for (int y = changed.y0; y < changed.y1; y += most_rows) {
        const int rows = std::min(most_rows, changed.y1 - y);
        for (int row = 0; row < rows; ++row)
            Convert(&texture.image_.At(changed.x0, y + row), width, &strip[static_cast<size_t>(row) * width]);
        glTexSubImage2D(GL_TEXTURE_2D, 0, changed.x0, y, width, rows, GL_BGRA, GL_UNSIGNED_BYTE,
                        strip.data());
    }
    changed = {};
    // The driver has them now, and a picture from a file gives up its own copy to save memory.
    if (texture.is_file_) texture.image_.pixels = {};
    return *gpu;
}

GpuTexture& TextureUploader::DrawOver(Texture& texture, const std::shared_ptr<DeadNames>& dead) {
    std::shared_ptr<GpuTexture>& gpu = texture.gpu_;
    if (!gpu || gpu->dead != dead) {
        gpu = std::make_shared<GpuTexture>(dead, texture.Width(), texture.Height(), texture.Kind());
    }
    // Otherwise a later Upload would put old pixels over what has been drawn.
    texture.changed_ = {};
    ++texture.revision_;
    return *gpu;
}

TexelBuffer::TexelBuffer(GLenum format) {
    glGenBuffers(1, &buffer_);
    glBindBuffer(GL_TEXTURE_BUFFER, buffer_);
    glGenTextures(1, &texture_);
    glBindTexture(GL_TEXTURE_BUFFER, texture_);
    // The texture refers to the buffer itself, so the new storage from each Fill is seen without
    // attaching it again.
    glTexBuffer(GL_TEXTURE_BUFFER, format, buffer_);
}

TexelBuffer::~TexelBuffer() {
    // Deleted at once and not by way of DeadNames, so the context must be in use here.
    glDeleteTextures(1, &texture_);
    glDeleteBuffers(1, &buffer_);
}

void TexelBuffer::Fill(const void* content, size_t size) {
    glBindBuffer(GL_TEXTURE_BUFFER, buffer_);
    // Fresh storage each time, so the driver need not wait for earlier draws that still read the
    // old content.
    glBufferData(GL_TEXTURE_BUFFER, static_cast<GLsizeiptr>(size), content, GL_STREAM_DRAW);
}

void TexelBuffer::FillPart(size_t at, const void* content, size_t size) {
    // The part has to lie within the size of the last Fill, or the driver refuses it.
    glBindBuffer(GL_TEXTURE_BUFFER, buffer_);
    glBufferSubData(GL_TEXTURE_BUFFER, static_cast<GLintptr>(at), static_cast<GLsizeiptr>(size), content);
}

void TexelBuffer::Use(GLenum texture_unit) const {
    glActiveTexture(texture_unit);
    glBindTexture(GL_TEXTURE_BUFFER, texture_);
}

GLuint MakeQuadCorners(size_t quads) {
    std::vector<uint16_t> corners;
    corners.reserve(quads * 6);
    for (size_t quad = 0; quad < quads; ++quad) {
        // Quad 2 becomes 8, 9, 10 and 10, 9, 11. Indices have 16 bits, so 16384 quads are the most
        // that fit.
        for (const size_t corner : {0, 1, 2, 2, 1, 3})
            corners.push_back(static_cast<uint16_t>(quad * 4 + corner));
    }
    GLuint buffer = 0;
    glGenBuffers(1, &buffer);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, buffer);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(corners.size() * sizeof(uint16_t)),
                 corners.data(), GL_STATIC_DRAW);
    return buffer;
}

GLuint MakeProgram(std::string_view vertex, std::string_view fragment) {
    const GLuint program = glCreateProgram();
    for (const GLuint shader :
         {MakeShader(GL_VERTEX_SHADER, vertex), MakeShader(GL_FRAGMENT_SHADER, fragment)}) {
        glAttachShader(program, shader);
        // Only marks the shader: it lives on while it is attached and goes with the program.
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
