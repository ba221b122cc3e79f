#pragma once

#include <string>
#include <string_view>

#include "engine/math/vector.h"
#include "engine/render/image.h"

namespace engine {

// What stands in for art that is not there: always the same for the same address.
struct PlaceholderLook {
    Color color;
    std::string icon;  // for PaintList::Icon and Icons
};
PlaceholderLook PlaceholderFor(std::string_view address);
// The icon that the words of an address speak of; empty when there is none.
std::string IconNamedIn(std::string_view address);

enum class Caption { None, Address };
// A rounded tile with the icon.
Image PlaceholderImage(std::string_view address, Caption caption = Caption::None);

}  // namespace engine
