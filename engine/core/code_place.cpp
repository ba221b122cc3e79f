#include "engine/core/code_place.h"

#include "engine/core/text.h"

namespace engine {

std::string CodePlace::Text() const {
    return line == 0 ? std::string(File()) : Concat(File(), ':', line);
}

}  // namespace engine
