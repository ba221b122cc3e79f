#include "engine/render/qr_code.h"

#define ZX_USE_UTF8 1
#include <ZXing/BitMatrix.h>
#include <ZXing/MultiFormatWriter.h>
#include <ZXing/ReadBarcode.h>

namespace engine {

Image QrCode::GeneQRCode(std::string_view text, int side) {
    constexpr int edge = 4;  // modules, as readers want it on a dark ground
    constexpr Pixel white = {255, 255, 255}, black = {0, 0, 0};
    const ZXing::BitMatrix code = ZXing::MultiFormatWriter(ZXing::BarcodeFormat::QRCode)
                                      .setEncoding(ZXing::CharacterSet::UTF8)
                                      .setMargin(edge)
                                      .encode(std::string(text), side, side);
    Image picture(code.width(), code.height(), white);
    for (int y = 0; y < picture.height; ++y) {
        for (int x = 0; x < picture.width; ++x) {
            if (code.get(x, y)) picture.At(x, picture.height - 1 - y) = black;
        }
    }
    return picture;
}

std::optional<std::string> QrCode::Read(const Image& picture) {
    if (picture.pixels.empty()) return std::nullopt;
    // The first row is the lowest.
    const int row = picture.width * static_cast<int>(sizeof(Pixel));
    const ZXing::ImageView view(&picture.pixels[picture.pixels.size() - picture.width].r, picture.width,
                                picture.height, ZXing::ImageFormat::RGBX, -row);
    const ZXing::Result found =
        ZXing::ReadBarcode(view, ZXing::DecodeHints().setFormats(ZXing::BarcodeFormat::QRCode));
    if (!found.isValid()) return std::nullopt;
    return found.text();
}

}  // namespace engine
