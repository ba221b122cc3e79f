#pragma once

#include <array>
#include <cstdint>
#include <string>
#include <string_view>

#include "engine/core/bytes.h"

namespace tolvi {

// Names files and signs messages. It keeps nothing secret.
class MD5Utils {
  public:
    static std::array<uint8_t, 16> hex_md5(engine::ByteView data);
    // As 32 lower-case digits.
    static std::string hex_md5(std::string_view text);
};

}  // namespace tolvi
