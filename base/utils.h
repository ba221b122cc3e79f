#pragma once

#include <cstdint>
#include <string>

namespace tolvi {

class Utils {
  public:
    // Since 1970 in universal time.
    static int64_t GetCurrentSecond();
    static int64_t GetCurrentMillisecond();

    // A text that differs from call to call: up to 16 hexadecimal digits.
    static std::string GuidTo16String();
};

}  // namespace tolvi
