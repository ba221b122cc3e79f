#include "app/startup/packed_videos.h"

#include <algorithm>
#include <cctype>

#include "config/constants/define.h"

namespace game {

bool IsAvpk(std::string_view path) {
    constexpr std::string_view ending = ".avpk";
    return path.size() >= ending.size() &&
           std::equal(ending.rbegin(), ending.rend(), path.rbegin(), [](char wanted, char found) {
               return wanted == std::tolower(static_cast<unsigned char>(found));
           });
}

std::string ToAvpkUrl(std::string_view path) {
    return DEFINE::AVPK_URL.Get() + std::string(path);
}

}  // namespace game
