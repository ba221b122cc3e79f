#include "ui/canvases/main_scene_canvas_ui.h"

#include <vector>

#include "app/stores/belongings/backpack.h"
#include "app/stores/people/friends.h"
#include "app/stores/settings.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "config/managers/lobby/playwith_config_manager.h"
#include "engine/templates/backdrop.h"
#include "engine/templates/fields.h"
#include "engine/ui/area.h"
#include "engine/ui/canvas.h"
#include "ui/main/hero_preview_manager.h"
#include "ui/tutorial/guide_ui.h"
#include "ui/tutorial/tutorial_main_ui.h"

namespace game {

// Later fields lie in front of earlier ones.
FIELDS(MainSceneCanvasUI, mainUI, friendApplyTipUI, friendApplyTipUI_alone, guideUI, tutorialUI, logoStateUI,
       confirmUI, common_tips_ui, cloneParentUI, quitPopUI, captchaUI, error_ui, reconnectUI, achieveTipsUI,
       uiLoading, tipUI);

void MainSceneCanvasUI::InitUI() {
    for (const SceneObject* place : Object().Children()) {
        // Children that are no screens themselves hold other screens, which are closed.
        if (!place->Filled() || place->Get<engine::View>()) continue;
        for (SceneObject* screen : std::vector(place->Children().begin(), place->Children().end())) {
            screen->SetActive(false);
        }
    }
    mainUI->Close();
    closeFriendApplyTip();
    reconnectUI.SetActive(false);
    logoStateUI.SetActive(false);
    error_ui.SetActive(false);
    captchaUI.SetActive(false);
    common_tips_ui.SetActive(false);
    uiLoading.SetActive(false);
    quitPopUI.SetActive(false);
    if (HeroPreviewManager* stage = HeroPreviewManager::Instance()) stage->HidePet();
    SetSkyBox();
}

void MainSceneCanvasUI::SetSkyBox() {
    constexpr int32_t kind = 13;
    const PlaywithConfigManager& ornaments = PlaywithConfigManager::Instance();
    const PlayWithOrnament* sky = nullptr;
    if (const S2C_AccompanyOrnament* own = Store<Backpack>().GetUseOrnament().Find(kind))
        sky = ornaments.GetPlayWithOrnament(own->id);
    for (const int32_t id : SettingList(SYSTEMCONFIG_ID::USER_DEFAULT_VISITING_CARD)) {
        const PlayWithOrnament* ornament = ornaments.GetPlayWithOrnament(id);
        if (!sky && ornament && ornament->ornament_type == kind) sky = ornament;
    }
    HeroPreviewManager* const stage = HeroPreviewManager::Instance();
    if (sky && stage) stage->SetMainLight(*sky);
}

void MainSceneCanvasUI::RefreshFriendApplyTipsUI(bool isMain) {
    const std::vector<S2C_NewFriendApply>& waiting = Store<Friends>().friendApplyList;
    if (waiting.empty()) return closeFriendApplyTip();
    if (UserDBManager::Instance().IsRunMainTutorial()) return;
    (isMain ? friendApplyTipUI_alone : friendApplyTipUI)->Close();
    (isMain ? friendApplyTipUI : friendApplyTipUI_alone)->Open(waiting.front());
    if (isMain) return;
    // In front of the room, over portraits: beside these are its chat and those whom the player can invite,
    // above them buttons. Its own buttons lie below those of an invitation: that may go just as one presses.
    // Further to the left it would cover the tabs of the chat, and the way to another seat; further to the
    // right its "agree" would lie where most windows are closed.
    // Rooms stand in the middle of higher windows.
    engine::Area& tip = *engine::Area::Of(friendApplyTipUI_alone->Object());
    tip.SetPosition({-30, -140 - (tip.Size().y - engine::Canvas::reference.y) / 2});
    engine::PutInFront(friendApplyTipUI_alone->Object());
}

void MainSceneCanvasUI::closeFriendApplyTip() {
    friendApplyTipUI->Close();
    friendApplyTipUI_alone->Close();
}

void MainSceneCanvasUI::ShowLoading(float delay, bool clear_background) {
    uiLoading->Open(delay, clear_background);
}

void MainSceneCanvasUI::HideLoading() {
    uiLoading->Close();
}

}  // namespace game
