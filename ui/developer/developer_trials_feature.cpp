// For --screen: the panel for developers, and how buffs add up.
#include "app/feature.h"
#include "ui/developer/buff_manager_test.h"
#include "ui/developer/zuobi_setting_ui.h"

namespace game {

namespace {

void ShowPanel(ZuoBiSettingUI& panel) {
    panel.Open();
}

constexpr TrialRow trials[] = {
    Trial<ZuoBiSettingUI, ShowPanel>("test/developer"),
    Trial<BuffManagerTest>("test/buffs"),
};

}  // namespace

namespace features {
extern const Feature developer_trials{.trials = trials};
}

}  // namespace game
