/*
 * Turns numbers into text and back with the charconv functions, which ignore the locale. A
 * TextPiece prints its number into its own buffer and keeps a view of it, so the pieces must live
 * until ConcatPieces has copied them. Parsing goes the other way and writes its result only on
 * success.
 */
#include "engine/core/text.h"

#include <charconv>

#include "engine/core/blanks.h"

namespace engine {

namespace {

template <class Number>
std::string_view Print(char* buffer, size_t size, Number value) {
    // The error is not looked at, since 32 bytes are enough: an int64_t takes at most 20
    // characters, a double 24.
    const auto result = std::to_chars(buffer, buffer + size, value);
    return {buffer, static_cast<size_t>(result.ptr - buffer)};
}

template <class Number>
bool Parse(std::string_view text, Number& number) {
    text = WithoutBlanks(text);
    // from_chars knows no plus sign. "+5" becomes "5", while "+-5" keeps its plus and so fails
    // instead of reading as -5.
    if (text.starts_with('+') && !text.starts_with("+-")) text.remove_prefix(1);
    Number read{};
    const char* const end = text.data() + text.size();
    const auto [rest, problem] = std::from_chars(text.data(), end, read);
    // Fails on empty text, on a number out of range and on leftovers, as in "12a".
    if (problem != std::errc() || rest != end) return false;
    number = read;
    return true;
}

}  // namespace

void TextPiece::SetSigned(int64_t value) {
    text_ = Print(buffer_, sizeof buffer_, value);
}
void TextPiece::SetUnsigned(uint64_t value) {
    text_ = Print(buffer_, sizeof buffer_, value);
}
void TextPiece::SetFloat(float value) {
    text_ = Print(buffer_, sizeof buffer_, value);
}
void TextPiece::SetFloat(double value) {
    text_ = Print(buffer_, sizeof buffer_, value);
}

std::string ConcatPieces(std::initializer_list<std::string_view> pieces) {
    size_t size = 0;
    for (const std::string_view piece : pieces) size += piece.size();
    std::string text;
    text.reserve(size);
    for (const std::string_view piece : pieces) text += piece;
    return text;
}

bool ParseNumber(std::string_view text, int32_t& number) {
    return Parse(text, number);
}
bool ParseNumber(std::string_view text, int64_t& number) {
    return Parse(text, number);
}
bool ParseNumber(std::string_view text, size_t& number) {
    return Parse(text, number);
}
bool ParseNumber(std::string_view text, float& number) {
    return Parse(text, number);
}
bool ParseNumber(std::string_view text, double& number) {
    return Parse(text, number);
}

}  // namespace engine
