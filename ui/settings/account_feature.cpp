#include "app/feature.h"
#include "ui/settings/account_section.h"
#include "ui/settings/bind_phone_ui.h"
#include "ui/settings/bug_feedback_ui.h"
#include "ui/settings/gift_code_popups.h"
#include "ui/settings/security_popups.h"
#include "ui/settings/update_user_name_ui.h"

namespace game {

namespace {

template <class Screen>
void Show(Screen& screen) {
    screen.Open();
}
void ShowCode(SetCdkPopUI& screen) {
    screen.Open("MIST-7K2P-44QX");
}
void ShowReport(BugFeedBackUI& screen) {
    screen.Open("");
}

constexpr HallScreenRow account_screens[] = {
    HallScreen<BindPhoneUI>("mainui/bind_phone", "bindPhoneUIRoot"),
    HallScreen<SecurityTokenUI>("mainui/security_token", "securityTokenUIRoot"),
    HallScreen<LogoutUI>("mainui/logout", "logoutUIRoot"),
    HallScreen<SetCdkPopUI>("mainui/set_cdk", "setCdkPopUIRoot"),
    HallScreen<SetCdkToAdvancePopUI>("mainui/set_cdk_to_advance", "setCdkToAdvancePopUIRoot"),
    HallScreen<UpdateUserNameUI>("mainui/update_user_name", "updateUserNameUIRoot"),
    HallScreen<BugFeedBackUI>("mainui/bug_feedback", "bugFeedBackUIRoot"),
};
constexpr TrialRow account_trials[] = {
    Trial<BindPhoneUI, Show<BindPhoneUI>>("test/bind_phone"),
    Trial<SecurityTokenUI, Show<SecurityTokenUI>>("test/security_token"),
    Trial<LogoutUI, Show<LogoutUI>>("test/logout"),
    Trial<SetCdkPopUI, ShowCode>("test/gift_code"),
    Trial<SetCdkToAdvancePopUI, Show<SetCdkToAdvancePopUI>>("test/gift_code_activity"),
    Trial<UpdateUserNameUI, Show<UpdateUserNameUI>>("test/another_name"),
    Trial<BugFeedBackUI, ShowReport>("test/bug_feedback"),
};

}  // namespace

namespace features {
extern const Feature account{.screens = account_screens, .trials = account_trials};
}

}  // namespace game
