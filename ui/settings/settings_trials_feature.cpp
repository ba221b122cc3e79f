// For --screen: settings of the game and of battles, and dialogs about the account.
#include <cstdint>

#include "app/feature.h"
#include "app/stores/belongings/hero_collection.h"
#include "app/stores/store.h"
#include "ui/settings/battle_setting_ui.h"
#include "ui/settings/bind_phone_ui.h"
#include "ui/settings/bug_feedback_ui.h"
#include "ui/settings/gift_code_popups.h"
#include "ui/settings/security_popups.h"
#include "ui/settings/set_mp_bar_ui.h"
#include "ui/settings/setting_ui.h"
#include "ui/settings/update_user_name_ui.h"

namespace game {

namespace {

void ShowSettings(SettingUI& screen) {
    screen.Open();
}
void ShowBattleSettings(BattleSettingUI& screen) {
    screen.Open(1);
}
void ShowFightingPage(BattleSettingUI& screen) {
    screen.Open(6);
    screen.SetChooseObj(static_cast<int32_t>(OptionPage::Fighting));
}
void ShowManaBars(SetMPBarPopUI& screen) {
    for (const int32_t hero : Store<HeroCollection>().gve_card_package.Keys())
        Store<HeroCollection>().all_hero_list.push_back(hero);
    screen.Open();
}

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

constexpr TrialRow trials[] = {
    Trial<SettingUI, ShowSettings>("test/setting"),
    Trial<BattleSettingUI, ShowBattleSettings>("gve/setting", "gve_won"),
    Trial<BattleSettingUI, ShowFightingPage>("gve/setting_fighting", "gve_won"),
    Trial<SetMPBarPopUI, ShowManaBars>("test/set_mp_bar"),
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
extern const Feature settings_trials{.trials = trials};
}

}  // namespace game
