#include "ui/payment/anti_indulge_vip_tip_ui.h"

#include <vector>

#include "app/text/unlock_conditions.h"
#include "base/string_data.h"
#include "ui/base/ui_utils.h"
#include "ui/tips/help_tip_ui.h"

namespace game {

void AntiIndulgeVipTipUI::OpenAny(const std::string& tips, int64_t money, bool ismoney) {
    const std::vector<std::string> left = {std::to_string(money / 100)};
    UIUtils::ShowError(
        tolvi::StringData::Instance().GetString(tips, ismoney ? left : std::vector<std::string>()));
}

void AntiIndulgeVipTipUI::OpenNobleRule() {
    HelpTipUI::ShowHelpTip(UnlockConditions::IsShowHighVip() ? "SYSTEM_TIPS_673" : "SYSTEM_TIPS_587");
}

}  // namespace game
