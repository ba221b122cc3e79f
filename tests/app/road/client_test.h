#pragma once

#include <atomic>
#include <cstdint>
#include <filesystem>
#include <iostream>
#include <string>

#include "app/accounts/login_db.h"
#include "app/accounts/login_http.h"
#include "app/assets/download_sync_keeper.h"
#include "app/chat/chat_data_manager.h"
#include "app/game.h"
#include "app/scenes/scene_contents.h"
#include "app/startup/main_fest_check_manager.h"
#include "app/states/current_state.h"
#include "app/stores/player/held_records.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/trials/auto_player.h"
#include "base/storage/download_manager.h"
#include "base/storage/save_queue.h"
#include "battle/local_server/local_server_manager.h"
#include "battle/loop/battle_sync_frame_manager.h"
#include "config/constants/define.h"
#include "engine/assets/assets.h"
#include "engine/core/log.h"
#include "engine/io/files.h"
#include "engine/io/preferences.h"
#include "engine/ui/pointer.h"
#include "net/chat_socket_manager.h"
#include "net/connection_events.h"
#include "net/udp_net_manager.h"
#include "tests/engine/ui/ui_test.h"
#include "tests/support/game_server.h"
#include "tests/support/http_server.h"
#include "tests/support/temporary_folder.h"
#include "tools/local_server/local_server.h"
#include "tools/pack_content/sample_content.h"
#include "ui/canvases/hall_screens.h"
#include "ui/canvases/logo_scene_canvas_ui.h"
#include "ui/canvases/main_scene_canvas_ui.h"
#include "ui/start/user_login_ui.h"

namespace game {

// The whole client, from its first scene on, with all its servers, on a device that knows nothing yet.
class ClientTest : public engine::UiTest {
  protected:
    ClientTest() : UiTest(Pixels::Skipped) {
        engine::SetPackagedFolder(ContentFolder());
        engine::SetPersistentFolder(folder_.Path());
        HostSettings::Set(Servers().Hosts());
        // A busy machine may take its time.
        LoginHttp::timeout = tolvi::DownLoadManager::stall_timeout = 120;
        SetSeed(7);  // whatever has been fought before
        ForgetEverything();
        const auto files = engine::Assets::Current().Files().Initialise();
        runtime.Run([&] { return files->Done(); });
        DefineScenes();
        EVENT_DEFINE::SOCKET_EVENT_NET_WORK_RECONNECT.Listen(Bind<&ClientTest::BePatientAgain>());
    }
    ~ClientTest() override {
        EVENT_DEFINE::SOCKET_EVENT_NET_WORK_RECONNECT.Ignore(Bind<&ClientTest::BePatientAgain>());
        BePatientAgain();
        Servers().Http().Mend();
        // In the middle of a battle, perhaps: the process would wait for its threads.
        BattleSyncFrameManager::Instance().Stop();
        LocalServerManager::Instance().Stop();
        EndGame();
        for (int frame = 0; frame < 5; ++frame) runtime.Frame();
        tolvi::SaveQueue::Instance().Finish();
        for (const LoginDBUserData& account : LoginDB::Instance().GetAccountRecords()) {
            ExpectSecret(account.pwd);
            ExpectSecret(account.token);
        }
        if (HasFailure()) {
            for (const auto& line : log_.Lines()) std::cout << line.message << '\n';
        }
    }

    static LocalServer& Servers() {
        static LocalServer servers({.for_developers = true, .remembers = true, .packed = &SampleContent()});
        return servers;
    }

    // Frames until something has answered. They are shorter than those of a player, and would run ahead of a
    // server that gets no time on a busy machine: the client would lose patience with it.
    template <class Done>
    bool Await(Done done, double seconds = 60) {
        return UiTest::Await(
            [&] {
                LetServerWork();
                return done();
            },
            seconds);
    }

    // Of the next battle.
    static void SetSeed(int32_t seed) {
        Servers().Game().Do([seed] { Servers().Service().seed = seed; });
    }

    // Again: as after a restart.
    void Start() {
        EndGame();
        const auto scene = runtime.LoadScene("logo", engine::Runtime::Load::Replace);
        runtime.Run([&] { return scene->Done(); });
        ASSERT_TRUE(scene->Succeeded()) << scene->Problem();
    }
    bool IsThere(std::string_view state) const { return CurrentState::Is(state); }
    // Plays like somebody new, until the hall is there or a message is in front.
    std::string Play() {
        std::string message;
        const auto done = [&] { return IsThere("GAME_STATE_MAIN") || !(message = Message()).empty(); };
        Await([&] {
            if (!done() && frame_++ % 4 == 0) MakeMove();
            return done();
        });
        return message;
    }
    // The same, until he has signed in and can start.
    bool ReachStartButton() {
        const auto can_start = [] {
            const auto* start = LogoSceneCanvasUI::Instance();
            return start && start->userLoginUI->start_game_button->Visible();
        };
        return Await([&] {
            if (!can_start()) MakeMove();
            return can_start();
        });
    }
    // Whether somebody on his way there makes a move in this frame. Frames run ahead of the network, so who
    // doesn't wait would give up too early; and who still taps while the screen comes would press what lies
    // there, such as a room's start.
    bool MayMove(std::string_view towards) {
        return frame_++ % 4 == 0 && UDPNetManager::Instance().IsConnected() &&
               !Game::Instance()->IsState(towards);
    }
    // The hall is open, connected, and can be touched; until then it closes what the connection has said.
    bool Settle() {
        const auto is_open = [] {
            const auto* hall = MainSceneCanvasUI::Instance();
            return hall && hall->mainUI->Visible() && !hall->mainUI->all_button_shield->Visible() &&
                   UDPNetManager::Instance().IsConnected();
        };
        const bool is_settled = Await(is_open);
        for (int frame = 0; frame < 3; ++frame) runtime.Frame();
        return is_settled;
    }
    // A busy server may join clients to a channel over a connection that they have given up meanwhile: nobody
    // speaks through that any more.
    static bool IsHeard(const std::string& channel) {
        bool is_heard = false;
        Servers().Chat().Wire().Do([&] { is_heard = Servers().Chat().Service().IsHeard(channel); });
        return is_heard && ChatSocketManager::Instance().IsConnected();
    }
    // What a dialog tells the player.
    static std::string Message() {
        const auto told = [](const auto& dialog) {
            return dialog && dialog->Visible() ? dialog->desc_text->Value() : std::string();
        };
        std::string text;
        if (const auto* start = LogoSceneCanvasUI::Instance()) {
            const Widget<DownloadErrorUI>& download = start->downloadErrorUI;
            if (download->error_gob.Active()) text = download->content_text->Value();
            text += told(start->loginErrorUI) + told(start->userLoginUI->loginErrorUI) +
                    told(start->common_tips_ui);
        }
        if (const auto* hall = MainSceneCanvasUI::Instance())
            text += told(hall->error_ui) + told(hall->common_tips_ui);
        return text;
    }

    // The client knows it when this is over, and comes back by itself soon.
    static void LoseConnection() {
        constexpr int64_t soon = 200;  // ms
        UDPNetManager& net = UDPNetManager::Instance();
        std::atomic<int64_t>& patience = net.PING_TIMEOUT_TIME;
        if (usual_patience_ == 0) usual_patience_ = patience.load();
        patience = soon;
        const int64_t number = net.ConnectionNumber();
        const bool was_connected = net.IsConnected();  // else the server may not know of it yet, and leave it
        Servers().Game().Disconnect();
        while (was_connected && net.IsOpen(number)) std::this_thread::sleep_for(std::chrono::milliseconds(1));
    }

    // Whether a touch on its middle is for it, and not for something over it.
    static bool IsReached(const engine::SceneObject& object) {
        const auto hits = engine::Pointer::HitsAt(engine::Area::Of(object)->ScreenRect().Center());
        return !hits.empty() && hits.front()->IsBelow(object);
    }

  private:
    // Until it has looked again at what there is to do, which it does a thousand times a second.
    static void LetServerWork() {
        static GameService::Clock::time_point looked;
        const auto has_looked = [] {
            GameService::Clock::time_point now;
            Servers().Game().Do([&now] { now = Servers().Service().Now(); });
            return std::exchange(looked, now) != now;
        };
        while (!has_looked()) std::this_thread::sleep_for(std::chrono::microseconds(100));
    }
    // Before the next attempt: a busy server may take its time.
    static void BePatientAgain(int32_t /*attempt*/ = 0, int32_t /*most*/ = 0) {
        if (const int64_t patience = usual_patience_.exchange(0))
            UDPNetManager::Instance().PING_TIMEOUT_TIME = patience;
    }

    // The game, without the end of the process.
    void EndGame() {
        if (Game* game = Game::Instance()) game->Object().DestroyNow();
        UDPNetManager::Instance().CloseConnect();
        ChatDataManager::Instance().Clear();
        DownloadSyncKeeper::Clear();
        CurrentState::Set("");
    }
    // Neither in the log nor in a file of the device.
    void ExpectSecret(const std::string& text) {
        if (text.empty()) return;
        EXPECT_EQ(log_.Count(engine::LogLevel::Info, text) + log_.Count(engine::LogLevel::Warning, text) +
                      log_.Count(engine::LogLevel::Error, text),
                  0);
        namespace fs = std::filesystem;
        for (const auto& entry : fs::recursive_directory_iterator(engine::PersistentFolder())) {
            if (!entry.is_regular_file()) continue;
            const std::string content = engine::ReadTextFile(entry.path().native()).value_or("");
            EXPECT_EQ(content.find(text), std::string::npos) << entry.path();
        }
    }
    void ForgetEverything() {
        Server::ReplaceForTest(nullptr, nullptr);
        tolvi::DownLoadManager::Instance().ClearAllDownloadCache();
        MainFestCheckManager::SaveMainFestVO({.res_version = -1});
        engine::Preferences::Shared().DeleteAll();
        while (const LoginDBUserData* account = LoginDB::Instance().GetLastAccount()) {
            LoginDB::Instance().DeleteAccount(account->id);
        }
        UserDBManager::Instance().isFirstOpen = false;  // the news would lie over the start screen
        Store<UserCurrentDBVO>() = {};
        Store<HeldRecords>().curServer = {};
    }

    const test::TemporaryFolder folder_;
    engine::LogCapture log_;
    int frame_ = 0;
    static inline std::atomic<int64_t> usual_patience_{0};  // ms; 0: the client has it
};

}  // namespace game
