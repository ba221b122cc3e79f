#pragma once

#include <cstddef>
#include <cstdint>
#include <optional>
#include <string>

#include "engine/core/bytes.h"

namespace tolvi {

class Utils {
  public:
    // Since 1970 in universal time.
    static int64_t GetCurrentSecond();
    static int64_t GetCurrentMillisecond();

    // A text that differs from call to call: up to 16 hexadecimal digits.
    static std::string GuidTo16String();

    static engine::Bytes ByteArrayToGZip(engine::ByteView data);
    // Nothing when it is no whole gzip stream, or holds more than that.
    static std::optional<engine::Bytes> GZipToByteArray(engine::ByteView data,
                                                        size_t most_bytes = size_t{64} << 20);
};

}  // namespace tolvi
