#pragma once

#include <memory>

#include "engine/core/bytes.h"
#include "engine/core/ref.h"
#include "engine/math/vector.h"
#include "engine/render/image.h"

namespace engine {

enum class TextureKind {
    Picture,
    Numbers,  // four 16-bit floats a texel, which only shaders read
};

// A picture that can be drawn. Whoever made it owns it; what draws it holds a Ref, and draws nothing once it
// is destroyed. It reaches the graphics driver when it is first drawn, so making one needs no display.
// Main thread only.
class Texture final : public Referable {
  public:
    explicit Texture(Image image) : image_(std::move(image)), changed_{0, 0, image_.width, image_.height} {}
    // A table of numbers: 8 bytes a texel, the first row first. Null when there are fewer bytes than that
    // takes.
    static std::unique_ptr<Texture> FromNumbers(int width, int height, ByteView half_floats);
    // From the bytes of a PNG or JPEG file; null when they are broken. Where it's only shown in places of
    // `room` pixels, it's kept no larger than they need. Once it has been drawn, only the driver has it.
    static std::unique_ptr<Texture> Decode(ByteView file, Vec2 room = {});

    int Width() const { return image_.width; }
    int Height() const { return image_.height; }
    TextureKind Kind() const { return numbers_.empty() ? TextureKind::Picture : TextureKind::Numbers; }
    // None of a file that has been drawn.
    const Image& Pixels() const { return image_; }

    // Replaces a part, whose lower left corner comes to x, y. What lies outside is cut off.
    void Write(int x, int y, const Image& part);
    // The same for a part that nobody has drawn yet.
    void WriteUnseen(int x, int y, const Image& part);
    // New rows above the present ones, transparent.
    void GrowTo(int height);

    // Changes when what has been drawn does not look the same any more.
    uint64_t Revision() const { return revision_; }

  private:
    friend class TextureUploader;

    struct Area {
        int x0, y0, x1, y1;
    };

    void MarkChanged(const Area& area);

    Image image_;  // without pixels when there are numbers
    Bytes numbers_;
    bool is_file_ = false;
    uint64_t revision_ = 1;
    Area changed_;  // since the driver's copy was brought up to date
    std::shared_ptr<struct GpuTexture> gpu_;
};

}  // namespace engine
