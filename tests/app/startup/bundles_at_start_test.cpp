#include <algorithm>
#include <atomic>
#include <gmock/gmock.h>

#include "app/assets/asset_bundles.h"
#include "app/assets/bundle_cache.h"
#include "app/game.h"
#include "app/scenes/scene_contents.h"
#include "app/startup/startup_events.h"
#include "app/states/current_state.h"
#include "config/constants/define.h"
#include "engine/assets/assets.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/io/preferences.h"
#include "engine/render/texture.h"
#include "tests/engine/ui/ui_test.h"
#include "tests/support/http_server.h"
#include "tests/support/temporary_folder.h"
#include "tools/local_server/local_server.h"
#include "tools/pack_art/pack_art.h"
#include "tools/pack_content/pack_content.h"
#include "tools/pack_content/sample_content.h"
#include "ui/canvases/logo_scene_canvas_ui.h"

namespace game {
namespace {

using testing::ElementsAre;

// The device of a new player, and everything from the first picture to the login.
struct BundlesAtStart : engine::UiTest {
    BundlesAtStart() {
        engine::SetPersistentFolder(folder / "own");
        engine::SetPackagedFolder(folder / "packaged");
        HostSettings::Set(servers.Hosts());
        for (const auto& [path, content] : SampleContent().files) {
            if (path.ends_with(".bundle")) bundle = path;
        }
        bundle_name = bundle.substr(bundle.rfind('/') + 1);
        EVENT_DEFINE::DOWNLOAD_ERROR_TIP.Listen(engine::Bind<&BundlesAtStart::OnError>(this));
    }
    ~BundlesAtStart() override {
        // Before the runtime: only a process that ends is quit, and all its threads with it.
        if (Game* game = Game::Instance()) game->Object().DestroyNow();
        EVENT_DEFINE::DOWNLOAD_ERROR_TIP.Ignore(engine::Bind<&BundlesAtStart::OnError>(this));
    }

    void Start() {
        CurrentState::Set("");
        DefineScenes();
        runtime.LoadScene("logo", engine::Runtime::Load::Replace);
        runtime.Run([&] { return CurrentState::Is("GAME_STATE_LOGO") || runtime.Clock().real_total > 50; });
        ASSERT_EQ(CurrentState::Name(), "GAME_STATE_LOGO");
    }
    int Downloads() { return servers.Http().RequestsFor("/" + bundle); }
    // Of the texture that the start screen shows; what stands in for it is smaller.
    int WidthOfCastle() {
        const auto load = engine::Assets::Current().Load<engine::Texture>("login/castle");
        runtime.Run([&] { return load->Done(); });
        return load->Result()->Width();
    }
    // The player tries again.
    void OnError(std::string_view, std::string_view) {
        ++errors;
        EVENT_DEFINE::CHECK_ERROR_TIP_RETRY.Queue();
    }

    const test::TemporaryFolder folder;
    LocalServer servers{{.remembers = true, .packed = &SampleContent()}};
    std::string bundle, bundle_name;
    int errors = 0;
};

TEST_F(BundlesAtStart, AreFetchedAndShown) {
    servers.Http().ServeWith("/" + bundle, [this, tries = 0](const auto&) mutable -> test::HttpServer::Reply {
        if (++tries <= 4) return {.status = 500};
        return {.body = std::string(engine::AsText(SampleContent().files.at(bundle)))};
    });
    Start();
    EXPECT_EQ(errors, 1);
    EXPECT_EQ(Downloads(), 5);
    EXPECT_EQ(WidthOfCastle(), 624);

    Game::Instance()->Object().DestroyNow();
    Start();
    EXPECT_EQ(Downloads(), 5) << "the next time it's there";
}

TEST_F(BundlesAtStart, AreNotLookedForWithTheDeclaration) {
    Start();
    Game::Instance()->Object().DestroyNow();
    servers.Http().Spoil("config/publish", [](test::HttpServer::Reply& reply) {
        reply.body.insert(reply.body.rfind('}'), R"(, "declare": "declaration.json")");
    });
    servers.Http().ServeWith("/declaration.json",
                             [tries = 0](const auto&) mutable -> test::HttpServer::Reply {
                                 if (++tries <= 3) return {.status = 404};
                                 return {.body = R"({"title": "a", "content": "b"})"};
                             });
    CurrentState::Set("");
    DefineScenes();
    runtime.LoadScene("logo", engine::Runtime::Load::Replace);
    runtime.Run([&] {
        const auto* canvas = LogoSceneCanvasUI::Instance();
        return (canvas && canvas->declareUI->Visible()) || runtime.Clock().real_total > 50;
    });
    EXPECT_EQ(errors, 3);
    EXPECT_EQ(servers.Http().RequestsFor("/declaration.json"), 4);
}

TEST_F(BundlesAtStart, LeaveTimeToReadWhatIsNew) {
    servers.Http().Spoil(bundle, [](test::HttpServer::Reply& reply) { reply.delay = std::chrono::hours(1); });
    CurrentState::Set("");
    DefineScenes();
    runtime.LoadScene("logo", engine::Runtime::Load::Replace);
    const auto notes = [] {
        const auto* canvas = LogoSceneCanvasUI::Instance();
        return canvas ? canvas->updateNoticeUI : Widget<GameUpdateNoticeUI>();
    };
    const auto page = [&]() -> std::string {
        auto* pages = notes() ? notes()->Object().GetBelow<engine::ListView>() : nullptr;
        const SceneObject* row = pages ? pages->RowOf(0) : nullptr;
        return row ? row->Get<GameUpdateNoticeItem>()->title_text->Value() : "";
    };
    runtime.Run([&] { return page() != "" || runtime.Clock().real_total > 50; });
    EXPECT_EQ(page(), "欢迎来到雾岭");
    EXPECT_TRUE(notes()->right_button.Active() && !notes()->left_button.Active());
    servers.Http().Mend();
    runtime.Run([&] { return CurrentState::Is("GAME_STATE_LOGO") || runtime.Clock().real_total > 100; });
    EXPECT_FALSE(notes().Active());
}

TEST_F(BundlesAtStart, HaveThePaintingsOfTheArtPackage) {
    engine::WriteFile(folder / "package/knight.png", EncodePng(engine::Image(300, 300, {200, 100, 0, 255})));
    engine::WriteTextFile(folder / "art.tsv",
                          "kind\tkey\tfile\tx\ty\tsize\tquality\tname\tnote\n"
                          "hero\t600100\tknight.png\t20\t10\t200\t2\t\t\n");
    const PackedArt art = PackArt(folder.Path(), folder / "package");
    WriteFiles(art.files, folder / "art");
    std::atomic<bool> has_heads = false;
    LocalServer with_art({.content = ContentFolder(), .art = folder / "art"});
    HostSettings::Set(with_art.Hosts());
    // The start doesn't wait for them, and nobody is asked about one that can't be had: it comes with the
    // next.
    const auto heads = std::find_if(art.files.begin(), art.files.end(),
                                    [](const auto& file) { return file.first.starts_with("art_heads_"); });
    with_art.Http().ServeWith(engine::Concat("/", bundle.substr(0, bundle.rfind('/') + 1), heads->first),
                              [heads, &has_heads](const auto&) -> test::HttpServer::Reply {
                                  if (!has_heads) return {.status = 500};
                                  return {.body = std::string(engine::AsText(heads->second))};
                              });
    const auto wait_for = [&](const char* address) {
        runtime.Run([&] {
            return engine::Assets::Current().HasFile<engine::Texture>(address) ||
                   runtime.Clock().real_total > 50;
        });
    };
    Start();
    wait_for("hero/600100/portrait");
    Game::Instance()->Object().DestroyNow();
    has_heads = true;
    Start();
    wait_for("hero/600100/icon");
    EXPECT_EQ(errors, 0);
    const auto load = engine::Assets::Current().Load<engine::Texture>("hero/600100/icon");
    runtime.Run([&] { return load->Done(); });
    EXPECT_EQ(load->Result()->Width(), 128);
    EXPECT_EQ(load->Result()->Pixels().At(64, 64), (engine::Pixel{200, 100, 0, 255}));
    EXPECT_FALSE(engine::Assets::Current().HasFile<engine::Texture>("hero/600200/portrait"));
}

TEST_F(BundlesAtStart, ThatAreThereAreLeftAlone) {
    // Of an older version.
    engine::Preferences::Shared().SetText(DEFINE::AB_VERSION_KEY, "0");
    engine::WriteTextFile(GetEncryptedAssetLocalPath("old.bundle"), "old");
    engine::WriteFile(folder / ("packaged/aa/Android/" + bundle_name), SampleContent().files.at(bundle));
    Start();
    EXPECT_EQ(Downloads(), 0) << "it came with the client";
    EXPECT_EQ(errors, 0);
    EXPECT_THAT(engine::ListFiles(encryptedCachePath()),
                ElementsAre(bundle_name.substr(0, bundle_name.rfind('.')) + "0"));
    EXPECT_EQ(WidthOfCastle(), 624);
}

}  // namespace
}  // namespace game
