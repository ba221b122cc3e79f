/*
 * Turns characters into pictures in the shared glyph atlas by way of FreeType, and keeps each
 * result for the next request. Find rounds what is asked for into a key; when that key is new,
 * Make has Files load the character, widens its shape if an outline is wanted, renders it and adds
 * the pixels to the atlas. Files owns the FreeType handles and tries its font files in order. A
 * loaded character lives in its face's single slot, so Make has to take it out before the next
 * Load.
 */
#include "engine/render/font.h"

#include <algorithm>
#include <cmath>
#include <ft2build.h>
#include FT_FREETYPE_H
#include FT_GLYPH_H
#include FT_STROKER_H
#include <utility>
#include <vector>

#include "engine/core/error.h"
#include "engine/core/text.h"

namespace engine {

namespace {

constexpr const char* shared_file = "/usr/share/fonts/truetype/wqy/wqy-microhei.ttc";
// Hebrew, Arabic and more, then emoji in one colour.
constexpr const char* shared_others[] = {
    "/usr/share/fonts/truetype/dejavu/DejaVuSans.ttf",
    "/usr/share/fonts/truetype/ancient-scripts/Symbola_hint.ttf",
};

// FreeType counts in 64ths of a pixel.
constexpr int one_pixel = 64;

// Characters that only steer others: joiners, direction marks, variants, the byte order mark, colours of
// skin.
bool IsInvisible(char32_t c) {
    // Control characters count too, so a tab or a line break gets an empty glyph without advance
    // instead of a box.
    return c < 0x20 || (c >= 0x7F && c < 0xA0) || c == 0xAD || (c >= 0x200B && c <= 0x200F) ||
           (c >= 0x2028 && c <= 0x202E) || (c >= 0x2060 && c <= 0x206F) || (c >= 0xFE00 && c <= 0xFE0F) ||
           c == 0xFEFF || (c >= 0x1F3FB && c <= 0x1F3FF) || (c >= 0xE0000 && c <= 0xE0FFF);
}

// The outline of a box with rounded corners would be lost at these sizes: plain lines, one pixel thick.
Glyph EmptyBox(int size) {
    const int width = std::max(3, size * 5 / 8);
    const int height = std::max(3, size * 3 / 4);
    const int line = std::max(1, size / 16);
    std::vector<uint8_t> coverage(static_cast<size_t>(width) * height, 0);
    for (int y = 0; y < height; ++y) {
        for (int x = 0; x < width; ++x) {
            // Distance to the nearest side, 0 for the outermost pixels. Size 16 gives a box of 10
            // by 12 with a line of 1, so only pixels at distance 0 are filled.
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

struct Font::Files {
    struct File {
        std::string path;
        FT_Face face = nullptr;
        bool tried = false;
        int half_pixels = 0;  // the size that is set
    };
    FT_Library library = nullptr;
    FT_Stroker stroker = nullptr;
    std::vector<File> files;  // the first one that has a character draws it

    explicit Files(const std::string& path) {
        files.push_back({path});
        // A constructor that throws gets no destructor call, so Close runs here by hand. It copes
        // with handles that are still null.
        if (FT_Init_FreeType(&library) || FT_Stroker_New(library, &stroker) || !Open(files[0])) {
            Close();
            Throw(ErrorKind::Io, Concat("cannot use the font ", path));
        }
    }
    ~Files() { Close(); }

    void Close() {
        // Faces go before the library, because FT_Done_FreeType frees those that are left and
        // their pointers would then dangle.
        for (const File& file : files) {
            if (file.face) FT_Done_Face(file.face);
        }
        if (stroker) FT_Stroker_Done(stroker);
        if (library) FT_Done_FreeType(library);
    }

    // False when it's missing or broken.
    bool Open(File& file) const {
        // Each file is tried once; after that the face alone tells whether it worked, and a
        // missing file costs no more disk access.
        if (!std::exchange(file.tried, true) && FT_New_Face(library, file.path.c_str(), 0, &file.face)) {
            file.face = nullptr;
        }
        return file.face != nullptr;
    }

    // In this size; null when no file has it.
    FT_Face Load(char32_t character, int half_pixels) {
        for (File& file : files) {
            // Index 0 is FreeType's sign for a character that the face lacks, so an unusable file
            // and an unsuitable one are passed over alike.
            const FT_UInt index = Open(file) ? FT_Get_Char_Index(file.face, character) : 0;
            if (index == 0) continue;
            // The size belongs to the face and stays set, so it is sent only when it differs. At
            // 72 dpi a point is a pixel: 25 half pixels become 800 64ths, which is 12.5 pixels.
            if (std::exchange(file.half_pixels, half_pixels) != half_pixels) {
                FT_Set_Char_Size(file.face, 0, half_pixels * one_pixel / 2, 72, 72);
            }
            // Light: stems are moved onto whole pixels vertically only, which keeps shapes and distances.
            if (FT_Load_Glyph(file.face, index, FT_LOAD_TARGET_LIGHT | FT_LOAD_NO_BITMAP) == 0)
                return file.face;
        }
        return nullptr;
    }
};

Font::Font(const std::string& file, std::span<const char* const> others)
    : files_(std::make_unique<Files>(file)) {
    for (const char* other : others) files_->files.push_back({other});
}
Font::~Font() = default;

Font& Font::Shared() {
    static Font& font = *new Font(shared_file, shared_others);
    return font;
}

const Glyph& Font::Find(char32_t character, float size, int fraction, float outline) {
    // The limits, 4 to 500 pixels and outlines up to 15.75, also keep both numbers within their
    // bits of the key. A size of 12.3 becomes 25 halves. `fraction` isn't clamped and has to be 0
    // to 3.
    const int half_pixels = std::clamp(static_cast<int>(std::lround(size * 2)), 8, 1000);
    const int outline_quarters = std::clamp(static_cast<int>(std::lround(outline * 4)), 0, 63);
    const uint64_t key = uint64_t{character} << 32 | static_cast<uint64_t>(half_pixels) << 16 |
                         static_cast<uint64_t>(outline_quarters) << 8 | static_cast<uint64_t>(fraction);
    const auto found = glyphs_.find(key);
    if (found != glyphs_.end()) return found->second;
    // References into an unordered_map survive its growth, so a glyph handed out earlier stays
    // valid when others are added.
    return glyphs_.emplace(key, Make(character, half_pixels, fraction, outline_quarters)).first->second;
}

Glyph Font::Make(char32_t character, int half_pixels, int fraction, int outline_quarters) {
    if (IsInvisible(character)) return {};
    const FT_Face face = files_->Load(character, half_pixels);
    if (!face) return outline_quarters ? Glyph{} : EmptyBox(half_pixels / 2);

    Glyph glyph;
    // A 16.16 fixed-point number that hinting has not rounded: 557056 means 8.5 pixels.
    glyph.advance = static_cast<float>(face->glyph->linearHoriAdvance) / 65536;
    FT_Glyph shape = nullptr;
    if (FT_Get_Glyph(face->glyph, &shape)) return glyph;
    if (outline_quarters) {
        FT_Stroker_Set(files_->stroker, outline_quarters * one_pixel / 4, FT_STROKER_LINECAP_ROUND,
                       FT_STROKER_LINEJOIN_ROUND, 0);
        // Keeps the outer border only, which when filled covers the character as well. The last
        // argument frees the old shape and puts the new one in its place.
        FT_Glyph_StrokeBorder(&shape, files_->stroker, false, true);
    }
    FT_Vector move = {fraction * one_pixel / 4, 0};
    // On success the bitmap replaces the outline in `shape`, on failure the outline stays; either
    // way one glyph is left to free at the end.
    if (FT_Glyph_To_Bitmap(&shape, FT_RENDER_MODE_NORMAL, &move, true) == 0) {
        const auto bitmap = reinterpret_cast<FT_BitmapGlyph>(shape);
        const int width = static_cast<int>(bitmap->bitmap.width);
        const int height = static_cast<int>(bitmap->bitmap.rows);
        if (width > 0 && height > 0) {
            std::vector<uint8_t> coverage(static_cast<size_t>(width) * height);
            for (int row = 0; row < height; ++row) {
                // FreeType's rows may be padded, hence the pitch, and come from the top down,
                // while the atlas wants the lowest first.
                const uint8_t* from = bitmap->bitmap.buffer + row * bitmap->bitmap.pitch;
                std::copy(from, from + width, &coverage[static_cast<size_t>(height - 1 - row) * width]);
            }
            glyph.picture = GlyphAtlas::Shared().Add(width, height, coverage);
            // `top` is the height of the upper edge above the baseline: 9 with 12 rows puts the
            // lower edge at -3.
            glyph.offset = {static_cast<float>(bitmap->left), static_cast<float>(bitmap->top - height)};
        }
    }
    FT_Done_Glyph(shape);
    return glyph;
}

}  // namespace engine
