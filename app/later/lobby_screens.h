#pragma once

#include <cstdint>
#include <string>

#include "net/messages/mgve.h"

// Screens of the hall that are not there yet. Opening one does nothing.
namespace game {

struct AntiIndulgeVipTipUI {
    // What is left to spend, and whether there is a limit to that.
    static void OpenAny(const std::string&, int64_t, bool) {}
};
struct NobleLevelUpUI {
    static void Open(int32_t, int32_t) {}
};
struct GuildUI_V3 {
    static bool IsOpen() { return false; }
    static void Open(bool, int32_t) {}
};
struct MGVERankTipsUI {
    // Answers whether the player sees it.
    static bool Open(const S2C_MGVEAllServerRewards&) { return false; }
};

}  // namespace game
