#include "ui/battle_pass/battle_pass_ui.h"

#include "app/stores/player/profile_events.h"
#include "ui/main/hero_preview_manager.h"

namespace game {

FIELDS(BattlePassUI, rewardUI, gouyu, close_button);

void BattlePassUI::OnShow() {
    BasicUIScreen::OnShow();
    Listen(EVENT_DEFINE::REFRESH_USER_INFO, Bind<&BattlePassUI::UpdateUserInfo>(this));
    if (HeroPreviewManager* stage = HeroPreviewManager::Instance()) stage->HidePet();
}

void BattlePassUI::Open() {
    Object().SetActive(true);
    UpdateUserInfo();
    OpenRewardUI();
}

void BattlePassUI::UpdateUserInfo() {
    gouyu->SetHasData(static_cast<int32_t>(UserResourcesType::gou_yu), false);
}

}  // namespace game
