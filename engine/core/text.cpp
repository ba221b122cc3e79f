#include "engine/core/text.h"

#include <charconv>

namespace engine {

namespace {

template <class Number>
std::string_view Print(char* buffer, size_t size, Number value) {
    const auto result = std::to_chars(buffer, buffer + size, value);
    return {buffer, static_cast<size_t>(result.ptr - buffer)};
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

}  // namespace engine
