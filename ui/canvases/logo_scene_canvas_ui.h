#pragma once

#include "base/singleton_component.h"
#include "ui/base/message_dialogs.h"
#include "ui/base/reconnect_ui.h"
#include "ui/notices/game_update_notice_ui.h"
#include "ui/start/download_dialogs.h"
#include "ui/start/loading_screens.h"
#include "ui/start/start_notices.h"

namespace game {

class DownloadApkUI;
class UserLoginUI;

// The canvas of the first scene: the start and the first login.
class LogoSceneCanvasUI : public tolvi::SingletonOnHierarchy<LogoSceneCanvasUI, engine::View> {
  public:
    void ListFields(engine::FieldList& list) override;

    Widget<SceneObject> company_gob;  // the maker's name, for the first seconds
    Widget<SceneObject> login_gob;    // hidden until the start is over
    Widget<UserLoginUI> userLoginUI;
    Widget<LogoProgressUI> logoProgressUI;
    Widget<GameUpdateNoticeUI> updateNoticeUI;
    Widget<DownloadPromptUI> downloadPromptUI;
    Widget<DownloadErrorUI> downloadErrorUI;
    Widget<DownloadApkUI> downloadApkUI;
    Widget<StartReconnectUI> reconnectUI;
    Widget<DeclareUI> declareUI;
    Widget<LoginErrorUI> loginErrorUI;
    Widget<CommonTipsUI> common_tips_ui;
    Widget<VersionUI> versionUI;
    Widget<MemorySizeErrorUI> memorySizeErrorUI;
};

}  // namespace game
