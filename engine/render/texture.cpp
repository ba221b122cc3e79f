/*
 * Makes textures from picture files and from tables of half floats, and changes the pixels of
 * pictures made in memory. Decode and FromNumbers return null for input they can't use, while a
 * forbidden write throws. Writing and growing record what changed in one rectangle, changed_; only
 * Write raises the revision too.
 */
#include "engine/render/texture.h"

#include <algorithm>
#include <cmath>

#include "engine/core/error.h"
#include "engine/core/log.h"
#include "engine/render/photo.h"

namespace engine {

namespace {

// What every driver takes.
constexpr int longest_side = 16384;

// How many times as large as the room a picture is.
float SpareOf(const PictureSize& size, Vec2 room) {
    // The smaller ratio counts, so that the picture still fills the room both ways: 4000 x 1000 in
    // 500 x 500 gives 2, not 8.
    return std::min(static_cast<float>(size.width) / room.x, static_cast<float>(size.height) / room.y);
}

}  // namespace

std::unique_ptr<Texture> Texture::Decode(ByteView file, Vec2 room) {
    const bool has_room = room.x > 0 && room.y > 0;
    const std::optional<PictureSize> size = has_room ? SizeOfPicture(file) : std::nullopt;
    int most_side = 0;  // only for what gets smaller: a file may be larger then
    // For 4000 x 3000 in a room of 1000 x 1000 the spare is 3 and the longest side 1334.
    if (const float spare = size ? SpareOf(*size, room) : 1; spare >= 2)
        most_side =
            static_cast<int>(std::ceil(static_cast<float>(std::max(size->width, size->height)) / spare));
    std::optional<Image> image = DecodeImage(file, most_side);
    if (!image) return nullptr;
    if (std::max(image->width, image->height) > longest_side) {
        LogWarning("A picture of ", image->width, " x ", image->height, " is too large to be drawn");
        return nullptr;
    }
    // Measured anew, as the decoded image may differ in size from the file. Rounding 3.7 down to 3
    // leaves rather too many pixels than too few.
    const float spare = has_room ? SpareOf({image->width, image->height}, room) : 1;
    if (spare >= 2) image = Shrunk(*image, static_cast<int>(spare));
    auto texture = std::make_unique<Texture>(*std::move(image));
    texture->is_file_ = true;
    return texture;
}

std::unique_ptr<Texture> Texture::FromNumbers(int width, int height, ByteView half_floats) {
    const bool sane = width > 0 && height > 0 && width <= longest_side && height <= longest_side;
    // Four half floats of 2 bytes make a texel. The cast comes first because 16384 x 16384 x 8
    // overflows an int.
    const size_t size = sane ? static_cast<size_t>(width) * height * 8 : 0;
    if (!sane || half_floats.size() < size) {
        LogWarning("A table of ", width, " x ", height, " texels needs more than ", half_floats.size(),
                   " bytes");
        return nullptr;
    }
    // Carries just the size; the texels go to numbers_, and surplus bytes are ignored.
    Image empty;
    empty.width = width;
    empty.height = height;
    auto texture = std::make_unique<Texture>(std::move(empty));
    texture->numbers_.assign(half_floats.begin(), half_floats.begin() + static_cast<ptrdiff_t>(size));
    return texture;
}

void Texture::Write(int x, int y, const Image& part) {
    WriteUnseen(x, y, part);
    ++revision_;
}

void Texture::WriteUnseen(int x, int y, const Image& part) {
    if (Kind() != TextureKind::Picture)
        Throw(ErrorKind::InvalidOperation, "a table of numbers is no picture");
    if (is_file_) Throw(ErrorKind::InvalidOperation, "a picture from a file can't be drawn upon");
    // What sticks out is cut off. With x = -3 the copy starts at column 3 of the part and column 0
    // of the texture.
    const Area area = {std::max(x, 0), std::max(y, 0), std::min(x + part.width, image_.width),
                       std::min(y + part.height, image_.height)};
    if (area.x0 >= area.x1 || area.y0 >= area.y1) return;
    for (int row = area.y0; row < area.y1; ++row) {
        const Pixel* from = &part.At(area.x0 - x, row - y);
        std::copy(from, from + (area.x1 - area.x0), &image_.At(area.x0, row));
    }
    MarkChanged(area);
}

// The width stays, so old rows keep their place in the pixels; new ones are transparent.
void Texture::GrowTo(int height) {
    image_.pixels.resize(static_cast<size_t>(image_.width) * height, Pixel{0, 0, 0, 0});
    image_.height = height;
    changed_ = {0, 0, image_.width, height};
}

void Texture::MarkChanged(const Area& area) {
    // An empty rectangle must not be merged, or its corner would count as changed.
    if (changed_.x0 >= changed_.x1) {
        changed_ = area;
        return;
    }
    changed_ = {std::min(changed_.x0, area.x0), std::min(changed_.y0, area.y0),
                std::max(changed_.x1, area.x1), std::max(changed_.y1, area.y1)};
}

}  // namespace engine
