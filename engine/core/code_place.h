#pragma once

#include <string>
#include <string_view>

namespace engine {

// Where a call stands in the source code: what std::source_location does, which clang++ 14 lacks. As the
// default of a last parameter it names the caller.
struct CodePlace {
    const char* file = "";  // "battle/loop/mailbox.h", wherever the project lies: cmake/toolchain.cmake
    int line = 0;           // none: what is told belongs to no place in particular

    static constexpr CodePlace Here(const char* file = __builtin_FILE(), int line = __builtin_LINE()) {
        return {file, line};
    }

    std::string_view File() const { return file; }
    std::string Text() const;  // with the line
};

}  // namespace engine
