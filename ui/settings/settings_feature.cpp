#include "app/feature.h"
#include "ui/settings/setting_ui.h"

namespace game {

namespace {

void ShowSettings(SettingUI& screen) {
    screen.Open();
}

constexpr HallScreenRow screens[] = {HallScreen<SettingUI>("mainui/setting", "settingUIRoot")};
constexpr TrialRow trials[] = {Trial<SettingUI, ShowSettings>("test/setting")};

}  // namespace

namespace features {
extern const Feature settings{.screens = screens, .trials = trials};
}

}  // namespace game
