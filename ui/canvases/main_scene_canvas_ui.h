#pragma once

#include <string_view>

#include "base/singleton_component.h"
#include "ui/base/captcha_ui.h"
#include "ui/base/clone_parent_ui.h"
#include "ui/base/main_tip_ui.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/quit_pop_ui.h"
#include "ui/base/reconnect_ui.h"
#include "ui/base/ui_loading.h"
#include "ui/main/friend_apply_tip_ui.h"
#include "ui/main/main_ui.h"
#include "ui/profile/achieve_tips_ui.h"
#include "ui/start/loading_screens.h"

namespace game {

class GuideUI;
class TutorialMainUI;

// The screens that the hall always has. All others are loaded when they are first opened: HallScreens.
class MainSceneCanvasUI : public tolvi::SingletonOnHierarchy<MainSceneCanvasUI, engine::View> {
  public:
    void ListFields(engine::FieldList& list) override;

    // Called whenever the hall is entered: closes all screens.
    void InitUI();

    // Shows the sky that the player has chosen, or the usual one.
    void SetSkyBox();
    // Shows the first request for friendship, in the hall or elsewhere; none while a tutorial runs.
    void RefreshFriendApplyTipsUI(bool isMain);
    void closeFriendApplyTip();

    void ShowLoading(float delay, bool clear_background);
    void HideLoading();
    // An object by its path below the canvas, as tutorials name it. Null when there is none.
    SceneObject* MainSceneFind(std::string_view path) const { return Object().Find(path); }

    Widget<MainUI> mainUI;
    Widget<FriendApplyTipUI> friendApplyTipUI, friendApplyTipUI_alone;
    Widget<GuideUI> guideUI;
    Widget<TutorialMainUI> tutorialUI;
    Widget<LogoStateUI> logoStateUI;
    Widget<MainConfirmUI> confirmUI;
    Widget<CommonTipsUI> common_tips_ui;
    Widget<CloneParentUI> cloneParentUI;
    Widget<QuitPopUI> quitPopUI;
    Widget<CaptchaUI> captchaUI;
    Widget<ErrorUI> error_ui;
    Widget<ReconnectUI> reconnectUI;
    Widget<AchieveTipsUI> achieveTipsUI;
    Widget<UILoading> uiLoading;
    Widget<MainTipUI> tipUI;
};

}  // namespace game
