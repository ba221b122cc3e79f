#include "ui/gve/gve_main_ui.h"

#include "ui/gve/gve_lobby_events.h"
#include "ui/main/hall_events.h"
#include "ui/main/level_up_tips.h"
#include "ui/rewards/reward_events.h"

namespace game {

FIELDS(GveMainUI, difficultySelectUI, levelLockHelpUI, levelUnLockInfoUI);

void GveMainUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(difficultySelectUI->levelhelpbutton, [this] { levelLockHelpUI->Open(); });
    Listen(EVENT_DEFINE::GVE_UNLOCKINFO, Bind<&GveMainUI::SetUnLockInfo>(this));
    for (const tolvi::Event<>& closed : {EVENT_DEFINE::RESOURCES_TIPUI_CLOSE, EVENT_DEFINE::POP_TIPUI_CLOSE})
        Listen(closed, Callback<void()>([] { ShowPopTips(); }));
}

void GveMainUI::Open() {
    Object().SetActive(true);
    difficultySelectUI->Open();
}

void GveMainUI::SetUnLockInfo(int32_t level, bool is_show) {
    is_show ? levelUnLockInfoUI->Open(level) : levelUnLockInfoUI->Close();
}

}  // namespace game
