#pragma once

#include <cstdint>

// Screens of the hall that are not there yet. Opening one does nothing.
namespace game {

struct GuildUI_V3 {
    static bool IsOpen() { return false; }
    static void Open(bool, int32_t) {}
};

}  // namespace game
