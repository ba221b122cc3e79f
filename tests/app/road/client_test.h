#pragma once

#include <optional>
#include <string>

#include "app/accounts/login_db.h"
#include "app/assets/download_sync_keeper.h"
#include "app/auto_player.h"
#include "app/game.h"
#include "app/scenes/scene_contents.h"
#include "app/startup/main_fest_check_manager.h"
#include "app/states/current_state.h"
#include "app/stores/server.h"
#include "app/stores/user_db_manager.h"
#include "base/storage/download_manager.h"
#include "config/constants/define.h"
#include "engine/assets/assets.h"
#include "engine/io/files.h"
#include "engine/io/preferences.h"
#include "net/udp_net_manager.h"
#include "tests/engine/ui/ui_test.h"
#include "tests/support/temporary_folder.h"
#include "tools/local_server/local_server.h"
#include "tools/pack_content/sample_content.h"
#include "ui/canvases/logo_scene_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/login/user_login_ui.h"

namespace game {

// The whole client, from its first scene on, with all its servers, on a device that knows nothing yet.
class ClientTest : public engine::UiTest {
  protected:
    ClientTest() {
        static const test::TemporaryFolder folder;
        engine::SetPackagedFolder(ContentFolder());
        engine::SetPersistentFolder(folder.Path());
        HostSettings::Set(Servers().Hosts());
        ForgetEverything();
        const auto files = engine::Assets::Current().Files().Initialise();
        runtime.Run([&] { return files->Done(); });
        DefineScenes();
    }
    ~ClientTest() override {
        Servers().Http().Mend();
        // Its end, without that of the process.
        if (Game* game = Game::Instance()) game->Object().DestroyNow();
        UDPNetManager::Instance().CloseConnect();
        DownloadSyncKeeper::Clear();
        for (int frame = 0; frame < 5; ++frame) runtime.Frame();
    }

    static LocalServer& Servers() {
        static LocalServer servers({.content = ContentFolder()});
        return servers;
    }

    void Start() {
        const auto scene = runtime.LoadScene("logo");
        runtime.Run([&] { return scene->Done(); });
        ASSERT_TRUE(scene->Succeeded()) << scene->Problem();
    }
    bool IsThere(std::string_view state) const { return CurrentState::Is(state); }
    // Plays like somebody new, until the hall is there or a message is in front.
    std::string Play() {
        std::string message;
        const auto done = [&] { return IsThere("GAME_STATE_MAIN") || !(message = Message()).empty(); };
        Await(
            [&] {
                if (!done() && frame_++ % 4 == 0) MakeMove();
                return done();
            },
            20);
        return message;
    }
    // What a dialog tells the player.
    static std::string Message() {
        const auto told = [](const auto& dialog, const Widget<Text>& text) {
            return dialog.Get() && dialog->Visible() ? text->Value() : std::string();
        };
        std::string text;
        if (const auto* start = LogoSceneCanvasUI::Instance()) {
            const DownloadErrorUI& download = *start->downloadErrorUI.Get();
            if (download.error_gob.Active()) text = download.content_text->Value();
            if (text.empty()) text = told(start->loginErrorUI, start->loginErrorUI->desc_text);
            const Widget<UserLoginUI>& login = start->userLoginUI;
            if (text.empty()) text = told(login->loginErrorUI, login->loginErrorUI->desc_text);
        }
        if (const auto* hall = MainSceneCanvasUI::Instance(); hall && text.empty())
            text = told(hall->error_ui, hall->error_ui->desc_text);
        return text;
    }

    UserDBManager& store = UserDBManager::Instance();

  private:
    void ForgetEverything() {
        Server::ReplaceForTest(nullptr, nullptr);
        tolvi::DownLoadManager::Instance().ClearAllDownloadCache();
        MainFestCheckManager::SaveMainFestVO({.res_version = -1});
        engine::Preferences::Shared().DeleteAll();
        while (const LoginDBUserData* account = LoginDB::Instance().GetLastAccount()) {
            LoginDB::Instance().DeleteAccount(account->id);
        }
        store.current_user_vo = {};
        store.curServer = {};
        CurrentState::Set("");
    }

    int frame_ = 0;
};

}  // namespace game
