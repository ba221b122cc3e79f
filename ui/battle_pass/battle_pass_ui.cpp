#include "ui/battle_pass/battle_pass_ui.h"

#include "ui/main/hero_preview_manager.h"

namespace game {

FIELDS(BattlePassUI, rewardUI, gouyu, close_button);

void BattlePassUI::OnShow() {
    BasicUIScreen::OnShow();
    if (HeroPreviewManager* stage = HeroPreviewManager::Instance()) stage->HidePet();
}

void BattlePassUI::Open() {
    Object().SetActive(true);
    gouyu->SetHasData(static_cast<int32_t>(UserResourcesType::gou_yu), false);
    OpenRewardUI();
}

}  // namespace game
