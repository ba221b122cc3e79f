#include "engine/render/font.h"

#include <cmath>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H

#include "engine/core/error.h"
#include "engine/core/text.h"

namespace engine {

namespace {

constexpr const char* shared_file = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";

// FreeType counts in 64ths of a pixel.
constexpr int one_pixel = 64;

// Characters that only steer others: joiners, direction marks, variants, the byte order mark.
bool IsInvisible(char32_t c) {
    return c < 0x20 || (c >= 0x7F && c < 0xA0) || c == 0xAD || (c >= 0x200B && c <= 0x200F) ||
           (c >= 0x2028 && c <= 0x202E) || (c >= 0x2060 && c <= 0x206F) || (c >= 0xFE00 && c <= 0xFE0F) ||
           c == 0xFEFF || (c >= 0xE0000 && c <= 0xE0FFF);
}

// The outline of a box with rounded corners would be lost at these sizes: plain lines, one pixel thick.
Glyph EmptyBox(int size) {
    const int width = std::max(3, size * 5 / 8);
    const int height = std::max(3, size * 3 / 4);
    const int line = std::max(1, size / 16);
    std::vector<uint8_t> coverage(static_cast<size_t>(width) * height, 0);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            const int to_edge = std::min({x, y, width - 1 - x, height - 1 - y});
            if (to_edge < line) coverage[static_cast<size_t>(y) * width + x] = 150;
        }
    }
    const int side = std::max(1, size / 10);
    return {GlyphAtlas::Shared().Add(width, height, coverage),
            {static_cast<float>(side), 0},
            static_cast<float>(width + 2 * side)};
}

}  // namespace

struct Font::File {
    FT_Library library = nullptr;
    FT_Face face = nullptr;
    FT_Stroker stroker = nullptr;
    int half_pixels = 0;  // the size that is set

    explicit File(const std::string& path) {
        if (FT_Init_FreeType(&library) || FT_New_Face(library, path.c_str(), 0, &face) ||
            FT_Stroker_New(library, &stroker)) {
            Close();
            Throw(ErrorKind::Io, Concat("cannot use the font ", path));
        }
    }
    ~File() { Close(); }

    void Close() {
        if (stroker) FT_Stroker_Done(stroker);
        if (face) FT_Done_Face(face);
        if (library) FT_Done_FreeType(library);
    }
};

Font::Font(const std::string& file) : file_(std::make_unique<File>(file)) {}
Font::~Font() = default;

Font& Font::Shared() {
    static Font& font = *new Font(shared_file);
    return font;
}

const Glyph& Font::Find(char32_t character, float size, int fraction, float outline) {
    const int half_pixels = std::clamp(static_cast<int>(std::lround(size * 2)), 8, 1000);
    const int outline_quarters = std::clamp(static_cast<int>(std::lround(outline * 4)), 0, 63);
    const uint64_t key = uint64_t{character} << 32 | static_cast<uint64_t>(half_pixels) << 16 |
                         static_cast<uint64_t>(outline_quarters) << 8 | static_cast<uint64_t>(fraction);
    const auto found = glyphs_.find(key);
    if (found != glyphs_.end()) return found->second;
    return glyphs_.emplace(key, Make(character, half_pixels, fraction, outline_quarters)).first->second;
}

Glyph Font::Make(char32_t character, int half_pixels, int fraction, int outline_quarters) {
    if (IsInvisible(character)) return {};
    const FT_Face face = file_->face;
    if (file_->half_pixels != half_pixels) {
        FT_Set_Char_Size(face, 0, half_pixels * one_pixel / 2, 72, 72);
        file_->half_pixels = half_pixels;
    }
    const FT_UInt index = FT_Get_Char_Index(face, character);
    if (index == 0) return outline_quarters ? Glyph{} : EmptyBox(half_pixels / 2);
    // Light: stems are moved onto whole pixels vertically only, which keeps shapes and distances.
    if (FT_Load_Glyph(face, index, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP)) return {};

    Glyph glyph;
    glyph.advance = static_cast<float>(face->glyph->linearHoriAdvance) / 65536;
    FT_Glyph shape = nullptr;
    if (FT_Get_Glyph(face->glyph, &shape)) return glyph;
    if (outline_quarters) {
        FT_Stroker_Set(file_->stroker, outline_quarters * one_pixel / 4, FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_ROUND, 0);
        FT_Glyph_StrokeBorder(&shape, file_->stroker, false, true);
    }
    FT_Vector move = {fraction * one_pixel / 4, 0};
    if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, &move, true) == 0) {
        const auto bitmap = reinterpret_cast<FT_BitmapGlyph>(shape);
        const int width = static_cast<int>(bitmap->bitmap.width);
        const int height = static_cast<int>(bitmap->bitmap.rows);
        if (width > 0 && height > 0) {
            std::vector<uint8_t> coverage(static_cast<size_t>(width) * height);
            for (int row = 0; row < height; ++row) {
                const uint8_t* from = bitmap->bitmap.buffer + row * bitmap->bitmap.pitch;
                std::copy(from, from + width, &coverage[static_cast<size_t>(height - 1 - row) * width]);
            }
            glyph.picture = GlyphAtlas::Shared().Add(width, height, coverage);
            glyph.offset = {static_cast<float>(bitmap->left), static_cast<float>(bitmap->top - height)};
        }
    }
    FT_Done_Glyph(shape);
    return glyph;
}

}  // namespace engine
