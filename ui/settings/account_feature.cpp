#include "app/feature.h"
#include "ui/settings/bind_phone_ui.h"
#include "ui/settings/bug_feedback_ui.h"
#include "ui/settings/gift_code_popups.h"
#include "ui/settings/security_popups.h"
#include "ui/settings/update_user_name_ui.h"

namespace game {

namespace {

constexpr HallScreenRow account_screens[] = {
    HallScreen<BindPhoneUI>("mainui/bind_phone", "bindPhoneUIRoot"),
    HallScreen<SecurityTokenUI>("mainui/security_token", "securityTokenUIRoot"),
    HallScreen<LogoutUI>("mainui/logout", "logoutUIRoot"),
    HallScreen<SetCdkPopUI>("mainui/set_cdk", "setCdkPopUIRoot"),
    HallScreen<SetCdkToAdvancePopUI>("mainui/set_cdk_to_advance", "setCdkToAdvancePopUIRoot"),
    HallScreen<UpdateUserNameUI>("mainui/update_user_name", "updateUserNameUIRoot"),
    HallScreen<BugFeedBackUI>("mainui/bug_feedback", "bugFeedBackUIRoot"),
};

}  // namespace

namespace features {
extern const Feature account{.screens = account_screens};
}

}  // namespace game
