#pragma once

#include <cstdint>
#include <string>

namespace game {

// What players should know before they pay.
struct AntiIndulgeVipTipUI {
    // Why a minor can't: the key of the text, and what he may still spend, in hundredths. `ismoney`: the text
    // tells that, too.
    static void OpenAny(const std::string& tips, int64_t money, bool ismoney);
    // For scripts: below 8 nobody may pay, and who is older has so much left, in hundredths.
    static void Open8();
    static void Open18(int64_t money);
    // How the noble levels work.
    static void OpenNobleRule();
};

}  // namespace game
