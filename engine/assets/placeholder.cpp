#include "engine/assets/placeholder.h"

#include <algorithm>
#include <cctype>
#include <iterator>
#include <vector>

#include "engine/core/text.h"
#include "engine/render/icons.h"
#include "engine/render/text_block.h"

namespace engine {

namespace {

constexpr int side = 128;

constexpr Color colors[] = {
    Hex(0x3f8fd2), Hex(0x2fa39a), Hex(0x4fae5b), Hex(0x9aa53a), Hex(0xd39a33), Hex(0xd8743a),
    Hex(0xcf5454), Hex(0xc7588f), Hex(0x9a62c9), Hex(0x6f6fd6), Hex(0x5f84a8), Hex(0x8d7a63),
};

// Words of addresses, and whole file names, whose icons have other names.
constexpr struct {
    std::string_view word;
    std::string_view icon;
} icons_of_words[] = {
    {"hero", "visored-helm"},     {"pet", "paw"},           {"enemy", "orc-head"},
    {"boss", "daemon-skull"},     {"bullet", "arrow-dunk"}, {"gongjian", "bow-arrow"},
    {"gold", "two-coins"},        {"money", "two-coins"},   {"diamond", "cut-diamond"},
    {"gem", "cut-diamond"},       {"mail", "envelope"},     {"shop", "shop"},
    {"skill", "fire-spell-cast"}, {"buff", "magic-swirl"},  {"equip", "breastplate"},
    {"weapon", "broadsword"},     {"map", "treasure-map"},  {"card", "card-random"},
    {"chat", "conversation"},     {"guild", "castle"},      {"box", "open-treasure-chest"},
    {"res_0", "two-coins"},       {"res_1", "gem-pendant"},  // what players have
    {"equipment", "breastplate"}, {"sword", "broadsword"},  {"bow", "pocket-bow"},
    {"fx", "sparkles"},           {"effect", "sparkles"},   {"bg", "mountains"},
};

// Callers choose by the lowest digits, so the others are mixed in.
uint32_t Hash(std::string_view text) {
    const uint32_t hash = StableHash(text);
    return hash ^ hash >> 15;
}

// In lower case, the last ones first: they say most about the thing.
std::vector<std::string> WordsOf(std::string_view address) {
    std::vector<std::string> words(1);
    for (const char c : address.substr(0, address.rfind('.'))) {
        if (std::isalpha(static_cast<unsigned char>(c))) {
            words.back() += static_cast<char>(std::tolower(static_cast<unsigned char>(c)));
        } else if (!words.back().empty()) {
            words.emplace_back();
        }
    }
    std::reverse(words.begin(), words.end());
    std::erase_if(words, [](const std::string& word) { return word.size() < 2; });
    return words;
}

// "props/res_0.ec" has the file name res_0.
std::string_view FileNameOf(std::string_view address) {
    const std::string_view file = address.substr(address.rfind('/') + 1);
    return file.substr(0, file.find('.'));
}

std::string IconFor(std::string_view address) {
    const std::string named = IconNamedIn(address);
    if (!named.empty()) return named;
    const auto& paths = Icons::Shared().Paths();
    if (paths.empty()) return std::string(address);  // a plain shape by its name
    return std::string(std::next(paths.begin(), Hash(address) % paths.size())->first);
}

Pixel Mixed(const Pixel& under, const Color& over, float coverage) {
    if (under.a == 0) {
        const auto part = [](float value) { return static_cast<uint8_t>(value * 255); };
        return {part(over.r), part(over.g), part(over.b), part(coverage)};
    }
    const auto mix = [&](uint8_t a, float b) {
        return static_cast<uint8_t>(static_cast<float>(a) + (b * 255 - static_cast<float>(a)) * coverage);
    };
    return {mix(under.r, over.r), mix(under.g, over.g), mix(under.b, over.b), under.a};
}

void Print(Image& image, const GlyphPicture& glyph, int left, int bottom, const Color& color) {
    if (!glyph.texture) return;
    for (int y = std::max(0, -bottom); y < glyph.height && bottom + y < image.height; ++y) {
        for (int x = std::max(0, -left); x < glyph.width && left + x < image.width; ++x) {
            Pixel& pixel = image.At(left + x, bottom + y);
            const uint8_t coverage = glyph.texture->Pixels().At(glyph.x + x, glyph.y + y).a;
            pixel = Mixed(pixel, color, static_cast<float>(coverage) / 255);
        }
    }
}

void PrintCaption(Image& image, std::string_view address) {
    const TextBlock text(address, {.size = 14, .line_height = 1.2f, .markup = Markup::None},
                         {.width = side - 12, .lines = 7});
    for (size_t i = 0; i < text.Lines().size(); ++i) {
        const TextBlock::Line& line = text.Lines()[i];
        const int baseline = side - 8 - static_cast<int>(text.Baseline(static_cast<int>(i)));
        for (int c = line.first; c < line.first + line.count; ++c) {
            const TextBlock::Character& character = text.Characters()[c];
            if (!character.glyph) continue;
            Print(image, character.glyph->picture, 6 + character.x,
                  baseline + static_cast<int>(character.glyph->offset.y), Hex(0xffffff));
        }
    }
}

// Things lie in cells, which have a colour of their own.
bool HasTile(std::string_view address) {
    return !address.starts_with("item/") && !address.starts_with("props/");
}

// 1 inside a rounded square, 0 outside.
float Tile(int x, int y) {
    constexpr float half = side / 2.0f;
    constexpr float radius = 18;
    const Vec2 beyond = {std::max(0.0f, std::abs(static_cast<float>(x) + 0.5f - half) - half + radius),
                         std::max(0.0f, std::abs(static_cast<float>(y) + 0.5f - half) - half + radius)};
    return std::clamp(radius + 0.5f - Length(beyond), 0.0f, 1.0f);
}

}  // namespace

std::string IconNamedIn(std::string_view address) {
    // "hero/600100/card" is a hero, not a card.
    for (const std::string_view view : {"/portrait", "/icon", "/card", "/spine"}) {
        if (FileNameOf(address) == view.substr(1)) address = address.substr(0, address.rfind('/'));
    }
    const std::string file(FileNameOf(address));
    if (Icons::Shared().Paths().contains(file)) return file;
    for (const auto& row : icons_of_words) {
        if (row.word == file) return std::string(row.icon);
    }
    for (const std::string& word : WordsOf(address)) {
        if (Icons::Shared().Paths().contains(word)) return word;
        for (const auto& row : icons_of_words) {
            if (row.word == word) return std::string(row.icon);
        }
    }
    return {};
}

PlaceholderLook PlaceholderFor(std::string_view address) {
    return {colors[Hash(address) % std::size(colors)], IconFor(address)};
}

Image PlaceholderImage(std::string_view address, Caption caption) {
    const PlaceholderLook look = PlaceholderFor(address);
    Image image(side, side);
    for (int y = 0; y < side && (HasTile(address) || caption == Caption::Address); ++y) {
        const float light = 0.45f + 0.4f * static_cast<float>(y) / side;
        const Pixel shade = Mixed({0, 0, 0}, look.color, light);
        for (int x = 0; x < side; ++x) {
            image.At(x, y) = {shade.r, shade.g, shade.b, static_cast<uint8_t>(Tile(x, y) * 255)};
        }
    }
    if (caption == Caption::Address) {
        PrintCaption(image, address);
    } else {
        constexpr int icon = side * 5 / 8;
        Print(image, Icons::Shared().Find(look.icon, icon), (side - icon) / 2, (side - icon) / 2,
              Hex(0xf4f8ff));
    }
    return image;
}

}  // namespace engine
