#pragma once

#include <cstdint>
#include <string>

namespace game {

// Messages that players read before they pay.
struct AntiIndulgeVipTipUI {
    // Tells a minor why he can't pay. `tips` is the key of the text, `money` what he may still spend, in
    // hundredths; `ismoney`: the text has a place for that number.
    static void OpenAny(const std::string& tips, int64_t money, bool ismoney);
    // For scripts. Open8: below the age of 8 nobody may pay. Open18: older minors have so much left, in
    // hundredths.
    static void Open8();
    static void Open18(int64_t money);
    // Explains the noble levels.
    static void OpenNobleRule();
};

}  // namespace game
