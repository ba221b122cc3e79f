#include "ui/payment/anti_indulge_vip_tip_ui.h"

#include <algorithm>
#include <vector>

#include "app/text/unlock_conditions.h"
#include "base/string_data.h"
#include "ui/base/ui_utils.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

void AntiIndulgeVipTipUI::OpenAny(const std::string& tips, int64_t money, bool ismoney) {
    const std::vector<std::string> left = {std::to_string(std::max<int64_t>(money, 0) / 100)};
    UIUtils::ShowError(
        tolvi::StringData::Instance().GetString(tips, ismoney ? left : std::vector<std::string>()));
}

void AntiIndulgeVipTipUI::Open8() {
    OpenAny("ANTI_ADDICTION_4", 0, false);
}

void AntiIndulgeVipTipUI::Open18(int64_t money) {
    OpenAny("ANTI_ADDICTION_5", money, true);
}

void AntiIndulgeVipTipUI::OpenNobleRule() {
    HelpTipUI::ShowHelpTip(UnlockConditions::IsShowHighVip() ? "SYSTEM_TIPS_673" : "SYSTEM_TIPS_587");
}

}  // namespace game
