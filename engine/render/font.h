#pragma once

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <unordered_map>

#include "engine/math/vector.h"
#include "engine/render/glyph_atlas.h"

namespace engine {

// A character in one size, ready to be drawn. Pixels.
struct Glyph {
    GlyphPicture picture;  // without a texture when there is nothing to see
    Vec2 offset;           // from the pen to the picture's lower left corner; whole pixels
    float advance = 0;     // of the pen
};

// The characters of a font file, and of others for what it does not have. Main thread only.
class Font {
  public:
    // The others may be missing. They are read once a character needs them.
    explicit Font(const std::string& file, std::span<const char* const> others = {});
    ~Font();
    Font(const Font&) = delete;

    // What all texts of the client are written in.
    static Font& Shared();

    // Sizes are pixels, in steps of a half. `fraction` is how far right of a whole pixel the pen stands, in
    // quarters of a pixel. An outline is that much wider than the character on every side. What no font
    // has looks like an empty box.
    const Glyph& Find(char32_t character, float size, int fraction = 0, float outline = 0);
    float Advance(char32_t character, float size) { return Find(character, size).advance; }

  private:
    struct Files;

    Glyph Make(char32_t character, int half_pixels, int fraction, int outline_quarters);

    std::unique_ptr<Files> files_;
    std::unordered_map<uint64_t, Glyph> glyphs_;
};

}  // namespace engine
