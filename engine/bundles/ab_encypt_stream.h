#pragma once

#include <cstdint>
#include <fstream>
#include <memory>
#include <span>
#include <string>
#include <string_view>

namespace engine {

// Reads an enciphered bundle from any place, without deciphering what lies before it.
//
// Bundles are enciphered with AES-128 in counter mode: byte P is combined with byte P % 16 of the block that
// the key makes of the first 12 bytes of the vector and the number P / 16, which is 32 bits long and begins
// with its lowest byte. Enciphering and deciphering are therefore the same.
class ABEncyptStream {
  public:
    // Settings of the build: BUNDLE_KEY and BUNDLE_VECTOR, 16 characters each. Never log them.
    static const std::string_view Key;
    static const std::string_view IV;

    // Enciphers or deciphers what stands at this place of a file.
    static void Transform(std::span<uint8_t> bytes, int64_t position = 0);

    // Null when there is no such file.
    static std::unique_ptr<ABEncyptStream> CreateReadStream(const std::string& path);

    // How many bytes there were: fewer than asked for only at the end, and -1 when the disk fails.
    int64_t Read(std::span<uint8_t> buffer);
    void Seek(int64_t position) { position_ = position; }
    int64_t Position() const { return position_; }
    int64_t Length() const { return length_; }

  private:
    std::ifstream file_;
    int64_t length_ = 0;
    int64_t position_ = 0;
};

}  // namespace engine
