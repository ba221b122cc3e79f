#pragma once

#include <concepts>
#include <cstddef>
#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <type_traits>

namespace engine {

// One piece of a text that is put together from several: a text, a character or a number.
class TextPiece {
  public:
    template <class T>
    requires std::convertible_to<const T&, std::string_view> TextPiece(const T& text) : text_(text) {}
    TextPiece(char character) : text_(buffer_, 1) { buffer_[0] = character; }
    TextPiece(bool value) : text_(value ? "true" : "false") {}
    template <class T>
    requires(std::integral<T> && !std::same_as<T, bool> && !std::same_as<T, char>) TextPiece(T value) {
        if constexpr (std::is_signed_v<T>) {
            SetSigned(value);
        } else {
            SetUnsigned(value);
        }
    }
    template <std::floating_point T>
    TextPiece(T value) {
        SetFloat(value);
    }
    template <class T>
    requires std::is_enum_v<T> TextPiece(T value)
        : TextPiece(static_cast<std::underlying_type_t<T>>(value)) {}

    TextPiece(const TextPiece&) = delete;
    TextPiece& operator=(const TextPiece&) = delete;

    std::string_view Text() const { return text_; }

  private:
    void SetSigned(int64_t value);
    void SetUnsigned(uint64_t value);
    void SetFloat(float value);
    void SetFloat(double value);

    char buffer_[32];
    std::string_view text_;
};

std::string ConcatPieces(std::initializer_list<std::string_view> pieces);

// Concat("wave ", 3, " of ", count): numbers as plain decimals, floats in their shortest exact form.
template <class... Pieces>
std::string Concat(const Pieces&... pieces) {
    return ConcatPieces({TextPiece(pieces).Text()...});
}

// Reads a text that is a number and nothing else, but for blanks around it and a plus sign. Any other answers
// false and leaves the number as it was.
bool ParseNumber(std::string_view text, int32_t& number);
bool ParseNumber(std::string_view text, int64_t& number);
bool ParseNumber(std::string_view text, size_t& number);
bool ParseNumber(std::string_view text, float& number);
bool ParseNumber(std::string_view text, double& number);

// The same on every machine and in every run (FNV-1a).
constexpr uint32_t StableHash(std::string_view text) {
    uint32_t hash = 2166136261u;
    for (const char c : text) hash = (hash ^ static_cast<uint8_t>(c)) * 16777619u;
    return hash;
}

}  // namespace engine
