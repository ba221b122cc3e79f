#pragma once

#include <cstdint>
#include <string>

namespace game {

struct SkinDataVO;

// What a hero is called in a skin. Not all have a name of their own.
std::string SkinNameOf(const SkinDataVO& skin);                   // "驭鹫使", or nothing
std::string HeroAndSkin(const SkinDataVO& skin);                  // "云翼 · 驭鹫使"
std::string LevelAndSkin(int32_t level, const SkinDataVO& skin);  // "12 级 · 驭鹫使"

}  // namespace game
