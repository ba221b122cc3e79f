#pragma once

#include <filesystem>
#include <functional>
#include <gtest/gtest.h>
#include <memory>
#include <string>
#include <vector>

#include "app/feature.h"
#include "app/scenes/scene_contents.h"
#include "app/stores/belongings/pet_collection.h"
#include "app/stores/player/user_current_db_vo.h"
#include "app/stores/server.h"
#include "app/stores/store.h"
#include "app/stores/user_db_manager.h"
#include "app/text/game_utils.h"
#include "app/trials/new_player_data.h"
#include "base/storage/manifest_data.h"
#include "base/storage/save_queue.h"
#include "base/string_data.h"
#include "config/constants/define.h"
#include "engine/assets/assets.h"
#include "engine/io/files.h"
#include "engine/io/preferences.h"
#include "engine/ui/control.h"
#include "net/udp_net_manager.h"
#include "tests/battle/sample_tables.h"
#include "tests/engine/ui/ui_test.h"
#include "tests/support/temporary_folder.h"
#include "tools/pack_content/sample_content.h"
#include "ui/base/basic_ui_screen.h"

namespace game {

// The client's screens with the sample content, a new player with his first heroes and things, who has just
// signed in, and a server that only listens.
class ScreenTest : public engine::UiTest, protected INetManager {
  protected:
    explicit ScreenTest(Pixels pixels = Pixels::Skipped) : UiTest(pixels) {
        LoadContent();
        const auto files = engine::Assets::Current().Files().Initialise();
        runtime.Run([&] { return files->Done(); });
        DefineScenes();
        DEFINE::Port = 1;  // where nobody answers
        Server::ReplaceForTest(this, [] { return now; });
        engine::Preferences::Shared().DeleteAll();
        ListenForFeatures();
        // When somebody else signs in, nothing stays of who played before.
        for (const int32_t somebody : {812, 0}) {
            Store<UserCurrentDBVO>().session_id = somebody;
            UserDBManager::Instance().ClearCurrentData();
        }
        BecomeNewPlayer(SampleContent().Resource("new_player.bytes"));
        UserCurrentDBVO& user = Store<UserCurrentDBVO>();
        user.name = "晨星";
        user.session_id = 812;
        user.level = 2;
        user.exp = 120;
        user.resources = std::vector<int64_t>(64);
        user.resources[0] = 128450;
        user.resources[1] = 2310;
        Store<PetCollection>().current_pet_id = 900001;
    }
    ~ScreenTest() override {
        // What is still loading arrives.
        for (int frame = 0; frame < 5; ++frame) runtime.Frame();
        for (const std::function<void()>& stop : listening_) stop();
        UDPNetManager::Instance().CloseConnect();
        Server::ReplaceForTest(nullptr, nullptr);
    }

    // What is seen of a button can be touched, too.
    void TearDown() override;

    // Until the end of the test.
    template <class... Parameters, class... Taken>
    void Hear(const tolvi::Event<Parameters...>& event, const Callback<void(Taken...)>& handler) {
        event.Listen(handler);
        listening_.push_back([event, handler] { event.Ignore(handler); });
    }

    void LoadScene(const std::string& name) {
        const auto scene = runtime.LoadScene(name);
        runtime.Run([&] { return scene->Done(); });
        ASSERT_TRUE(scene->Succeeded()) << scene->Problem();
    }
    // At most five seconds, of the runtime's time. What is being loaded takes as long as the machine needs.
    template <class Done>
    bool Wait(Done done) {
        const auto is_loaded = [&] { return done() || !engine::Assets::Current().IsLoading(); };
        for (int frame = 0; frame < 300 && !done(); ++frame) {
            if (!is_loaded()) Await(is_loaded);
            runtime.Frame();
        }
        return done();
    }

    // As a player does, with nothing in front of it. Where there is to be something:
    // TapCalmly(PixelOf(*button)).
    void Press(const engine::Ref<engine::Button>& button);

    static engine::Vec2 PixelOf(const engine::SceneObject& part) {
        return engine::Area::Of(part)->ScreenRect().Center();
    }
    static engine::Vec2 PixelOf(const engine::Component& widget) { return PixelOf(widget.Object()); }

    std::vector<int32_t> sent;  // types of messages
    static inline int64_t now = 1'800'000'000'000;

  private:
    // Folders stay: those who keep files there make them only once.
    static void ForgetFiles(const std::string& folder) {
        tolvi::SaveQueue::Instance().Finish();
        for (const auto& entry : std::filesystem::recursive_directory_iterator(folder)) {
            if (entry.is_regular_file()) engine::DeleteFile(entry.path().native());
        }
    }
    static void LoadContent() {
        static const test::TemporaryFolder folder;
        engine::SetPackagedFolder(ContentFolder());
        engine::SetPersistentFolder(folder.Path());
        ForgetFiles(folder.Path());
        const PackedContent& content = SampleContent();
        const auto file = [&](const char* name) {
            return std::make_shared<const engine::Bytes>(content.Resource(name));
        };
        tolvi::StringData::Instance().LoadDataFromBytes(file("string/string_map.json"),
                                                        file("string/string_cn.bytes"));
        GameUtils::Init();
        LoadSampleTables();
    }

    std::vector<std::function<void()>> listening_;

    void SendById(int32_t type, Payload) override { sent.push_back(type); }
    void RegCallBack(int32_t, const Handler&) override {}
    void UnRegCallBack(int32_t, const Handler&) override {}
};

}  // namespace game
