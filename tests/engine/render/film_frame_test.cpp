#include "engine/render/film_frame.h"

#include <gtest/gtest.h>

#include "tests/engine/render/picture_of.h"

namespace engine {
namespace {

TEST(FilmFrame, IsShownFromWhereItLies) {
    Texture texture{Image(4, 4)};
    PaintList list;
    list.Picture(texture, {0, 0, 20, 20});
    PictureOf(list);  // the driver has the empty one
    const uint64_t before = texture.Revision();
    // Two pixels wide, one high: red, and half a green.
    ShowFrame(texture, std::make_shared<const FilmFrame>(FilmFrame{2, 1, 0, {0xffff0000, 0x80008000}}));
    EXPECT_NE(texture.Revision(), before);
    EXPECT_EQ(texture.Width(), 2);
    const Image picture = PictureOf(list);
    EXPECT_EQ(picture.At(2, 10), (Pixel{255, 0, 0, 255}));
    EXPECT_EQ(picture.At(17, 10), (Pixel{0, 128, 0, 255}));
}

}  // namespace
}  // namespace engine
