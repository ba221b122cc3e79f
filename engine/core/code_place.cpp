#include "engine/core/code_place.h"

#include "engine/core/text.h"

namespace engine {

std::string_view CodePlace::File() const {
    // The compiler may know all files by their whole paths, or from the build folder.
    static constexpr std::string_view own = __FILE__;
    static constexpr std::string_view root =
        own.substr(0, own.size() - sizeof "engine/core/code_place.cpp" + 1);
    std::string_view name = file;
    if (name.starts_with(root)) name.remove_prefix(root.size());
    return name;
}

std::string CodePlace::Text() const {
    return line == 0 ? std::string(File()) : Concat(File(), ':', line);
}

}  // namespace engine
