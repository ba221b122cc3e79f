/*
 * Writes texts as QR codes and reads them back, both from the bare code and from a larger picture
 * around it. Pictures without a code have to give nullopt, even an empty one.
 */
#include "engine/render/qr_code.h"

#include <gtest/gtest.h>

namespace engine {
namespace {

TEST(QrCodeTest, CanBeReadBack) {
    for (const char* text : {"123456", "晚舟"}) {
        const Image code = QrCode::GeneQRCode(text, 300);
        EXPECT_EQ(code.width, 300);
        EXPECT_EQ(QrCode::Read(code), text);
        // Somewhere on a photo.
        Image photo(900, 700, {11, 19, 32});
        // The code covers x 400 to 699 and y 50 to 349.
        for (int y = 0; y < code.height; ++y) {
            for (int x = 0; x < code.width; ++x) photo.At(x + 400, y + 50) = code.At(x, y);
        }
        EXPECT_EQ(QrCode::Read(photo), text);
    }
}

TEST(QrCodeTest, ReadsNothingWhereNoneIs) {
    for (const Image& picture : {Image(), Image(1, 1), Image(200, 100, {255, 255, 255})})
        EXPECT_EQ(QrCode::Read(picture), std::nullopt);
}

}  // namespace
}  // namespace engine
