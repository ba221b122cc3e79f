#include "engine/render/text_block.h"

#include <charconv>

#include "engine/core/utf8.h"

namespace engine {

namespace {

// How far the middle of capitals and of Chinese characters is above the baseline, of the size.
constexpr float middle = 0.357f;
constexpr char32_t ellipsis = U'…';

struct Parsed {
    char32_t code;
    uint32_t byte;
    Color color;
};

// Takes "<color=#rrggbb>" off the front of the text.
std::optional<Color> TakeColorTag(std::string_view& text, const Color& around) {
    static constexpr std::string_view opening = "<color=#";
    static constexpr size_t digits = 6;
    if (text.size() <= opening.size() + digits || !text.starts_with(opening)) return std::nullopt;
    const char* number = text.data() + opening.size();
    uint32_t rgb = 0;
    const auto [end, error] = std::from_chars(number, number + digits, rgb, 16);
    if (error != std::errc() || end != number + digits || *end != '>') return std::nullopt;
    text.remove_prefix(opening.size() + digits + 1);
    return Hex(rgb, around.a);
}

std::vector<Parsed> Parse(std::string_view text, const TextStyle& style) {
    static constexpr std::string_view closing = "</color>";
    std::vector<Parsed> characters;
    characters.reserve(text.size());
    std::vector<Color> colors = {style.color};
    const char* const start = text.data();
    while (!text.empty()) {
        if (text[0] == '<' && style.markup == Markup::Colors) {
            if (const auto color = TakeColorTag(text, style.color)) {
                colors.push_back(*color);
                continue;
            }
            if (colors.size() > 1 && text.starts_with(closing)) {
                text.remove_prefix(closing.size());
                colors.pop_back();
                continue;
            }
        }
        const auto byte = static_cast<uint32_t>(text.data() - start);
        char32_t code = TakeCharacter(text);
        if (code == '\r') continue;
        if (code == '\t') code = ' ';
        characters.push_back({code, byte, colors.back()});
    }
    return characters;
}

bool IsWide(char32_t c) {
    return (c >= 0x2E80 && c < 0xA000) || (c >= 0xAC00 && c < 0xD7B0) || (c >= 0xF900 && c < 0xFB00) ||
           (c >= 0xFF00 && c < 0xFFF0) || c >= 0x1F000;
}

bool Contains(std::u32string_view set, char32_t c) {
    return set.find(c) != std::u32string_view::npos;
}

// Whether a line may end between two characters.
bool MayBreak(char32_t before, char32_t after) {
    if (after == ' ') return false;
    if (before == ' ') return true;
    if (Contains(U",.!?:;)]}%，。！？：；、）】》」』〉”’…·", after)) return false;
    if (Contains(U"([{（【《「『〈“‘", before)) return false;
    return IsWide(before) || IsWide(after);
}

}  // namespace

// Fills lines one after the other.
class TextBlock::Builder {
  public:
    Builder(TextBlock& block, std::string_view text, const TextRoom& room)
        : block_(block), text_size_(text.size()), room_(room), parsed_(Parse(text, block.style_)) {}

    void Build() {
        size_t at = 0;
        while (true) {
            const bool last = static_cast<int>(block_.lines_.size()) + 1 >= room_.lines;
            size_t end = FindEnd(at);
            if (last && (end < parsed_.size() || WidthOf(at, end) > room_.width)) {
                ShowCut(at);
                return;
            }
            if (!last) end = KeepCompany(at, end);
            Show(at, end, nullptr);
            if (end >= parsed_.size()) break;
            at = end;
            // What stood between two lines is gone, except the spaces behind a line break of the text.
            if (parsed_[at].code == '\n') {
                ++at;
            } else {
                while (at < parsed_.size() && parsed_[at].code == ' ') ++at;
            }
        }
        block_.shown_bytes_ = text_size_;
    }

  private:
    float Advance(size_t at) const { return Font::Shared().Advance(parsed_[at].code, block_.style_.size); }

    float WidthOf(size_t first, size_t end) const {
        float width = 0;
        for (size_t at = first; at < end; ++at) width += Advance(at);
        return width;
    }

    // Where the line ends that begins here: at a line break, or where the room does. At least one character
    // finds a place.
    size_t FindEnd(size_t first) const {
        float width = 0;
        size_t last_chance = first;
        for (size_t at = first; at < parsed_.size(); ++at) {
            if (parsed_[at].code == '\n') return at;
            if (at > first && MayBreak(parsed_[at - 1].code, parsed_[at].code)) last_chance = at;
            width += Advance(at);
            if (width > room_.width && at > first && parsed_[at].code != ' ') {
                return last_chance > first ? last_chance : at;
            }
        }
        return parsed_.size();
    }

    // A sentence doesn't end with a line of one or two characters: the line above gives it a few of its own.
    // Other texts, such as names, fill their lines.
    size_t KeepCompany(size_t first, size_t end) const {
        constexpr size_t alone = 3, company = 5, long_line = 10;  // characters, with the one that ends it
        const size_t left = parsed_.size() - end;
        if (left == 0 || left > alone || end - first < long_line || parsed_[end].code == '\n' ||
            !Contains(U".!?。！？…”」』", parsed_.back().code))
            return end;
        for (size_t at = parsed_.size() - company; at > first + long_line / 2; --at) {
            if (MayBreak(parsed_[at - 1].code, parsed_[at].code))
                return WidthOf(at, parsed_.size()) <= room_.width ? at : end;
        }
        return end;
    }

    // The last line when there is more text than room.
    void ShowCut(size_t first) {
        float room = room_.width;
        if (room_.ellipsis) room -= Font::Shared().Advance(ellipsis, block_.style_.size);
        size_t end = first;
        float width = 0;
        while (end < parsed_.size() && parsed_[end].code != '\n') {
            width += Advance(end);
            if (width > room) break;
            ++end;
        }
        const Parsed mark = {ellipsis, end < parsed_.size() ? parsed_[end].byte : 0,
                             end > first ? parsed_[end - 1].color : block_.style_.color};
        Show(first, end, room_.ellipsis ? &mark : nullptr);
        block_.shown_bytes_ = end < parsed_.size() ? parsed_[end].byte : text_size_;
    }

    void Show(size_t first, size_t end, const Parsed* mark) {
        Line line = {static_cast<int>(block_.characters_.size()), 0, 0};
        float pen = 0;
        for (size_t at = first; at < end; ++at) Place(parsed_[at], pen, line);
        if (mark) Place(*mark, pen, line);
        line.count = static_cast<int>(block_.characters_.size()) - line.first;
        block_.width_ = std::max(block_.width_, line.width);
        block_.lines_.push_back(line);
    }

    void Place(const Parsed& character, float& pen, Line& line) {
        const TextStyle& style = block_.style_;
        Font& font = Font::Shared();
        // Narrow characters stand on quarters of a pixel, which keeps their distances even. Wide ones have
        // room around them and look best on whole pixels.
        const int quarters = static_cast<int>(std::lround(IsWide(character.code) ? pen : pen * 4));
        const int x = IsWide(character.code) ? quarters : quarters >> 2;
        const int fraction = IsWide(character.code) ? 0 : quarters & 3;
        const Glyph& glyph = font.Find(character.code, style.size, fraction);
        const Glyph* outline =
            style.outline > 0 ? &font.Find(character.code, style.size, fraction, style.outline) : nullptr;
        block_.characters_.push_back({&glyph, outline, x, pen, character.byte, character.color});
        pen += glyph.advance;
        if (character.code != ' ') line.width = pen;
    }

    TextBlock& block_;
    size_t text_size_;
    TextRoom room_;
    std::vector<Parsed> parsed_;
};

TextBlock::TextBlock(std::string_view text, const TextStyle& style, const TextRoom& room) : style_(style) {
    if (IsUtf8(text)) {
        Builder(*this, text, room).Build();
    } else {
        const std::string repaired = RepairUtf8(text);
        Builder(*this, repaired, room).Build();
    }
}

void TextBlock::CutAt(size_t byte) {
    for (Line& line : lines_) {
        while (line.count > 0 && characters_[line.first + line.count - 1].byte >= byte) --line.count;
    }
}

float TextBlock::Baseline(int line) const {
    return style_.size * (style_.line_height * (static_cast<float>(line) + 0.5f) + middle);
}

float TextWidth(std::string_view text, const TextStyle& style) {
    return TextBlock(text, style).Size().x;
}

}  // namespace engine
