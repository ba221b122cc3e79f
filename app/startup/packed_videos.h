#pragma once

#include <string>
#include <string_view>

namespace game {

// Packed videos end with ".avpk", in whatever case.
bool IsAvpk(std::string_view path);
// Where one of these is, by its path.
std::string ToAvpkUrl(std::string_view path);

}  // namespace game
