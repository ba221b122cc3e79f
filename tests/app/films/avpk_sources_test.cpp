#include "app/films/avpk_sources.h"

#include "app/services/setting_manager.h"
#include "config/constants/define.h"
#include "config/managers/heroes/hero_config_manager.h"
#include "config/managers/lobby/image_mainfest_config_manager.h"
#include "engine/video/video_player.h"
#include "tests/ui/screen_test.h"
#include "tests/video/sample_films.h"
#include "ui/heroes/hero_figure.h"
#include "ui/team_preparation/maps/map_skin_picture.h"
#include "video/background_video_player.h"

namespace game {
namespace {

struct FilmsTest : ScreenTest {
    FilmsTest() { DEFINE::AVPK_URL = "http://127.0.0.1:1/7/avpk_resource/"; }
    ~FilmsTest() override {
        DEFINE::AVPK_URL = "";
        DEFINE::LOGO_VIDEO = "";
    }

    static std::string Read(IAvpkSource& source, const std::string& path) {
        try {
            return std::string(engine::AsText(source.ReadAllAsync(path, {})));
        } catch (const engine::Error& error) {
            return std::string(NameOf(error.Kind()));
        }
    }
    // As if it had been downloaded.
    static void Keep(const std::string& path, engine::ByteView film) {
        Films().CacheFile(VideoAvpkSource::ToAvpkUrl(path), film);
    }
    static AvpkFileCacheManager& Films() {
        return ImageMainfestConfigManager::Instance().avpkFileCacheManager;
    }
};

TEST_F(FilmsTest, DownloadedOnesComeFirst) {
    VideoAvpkSource& films = *VideoAvpkSource::Instance();
    const std::string missing(NameOf(engine::ErrorKind::KeyNotFound));
    EXPECT_FALSE(films.ExistsAsync("a.avpk", {}));
    EXPECT_EQ(Read(films, "a.avpk"), missing);
    Keep("a.avpk", engine::AsBytes("new"));
    EXPECT_TRUE(films.ExistsAsync("a.avpk", {}));
    EXPECT_EQ(Read(films, "a.avpk"), "new");
    Keep("a.mp4", engine::AsBytes("no packed one"));
    EXPECT_EQ(Read(films, "a.mp4"), missing);
    Films().ClearCache(VideoAvpkSource::ToAvpkUrl("a.avpk"));
    EXPECT_EQ(Read(films, "a.avpk"), missing);

    LogoVideoAvpkSource& logo = *LogoVideoAvpkSource::Instance();
    DEFINE::LOGO_VIDEO = "logo/sky.avpk";
    ImageMainfestConfigManager::Instance().viedoFileCacheManager.CacheFile(LogoVideoAvpkSource::ToAvpkUrl(),
                                                                           engine::AsBytes("the sky"));
    EXPECT_EQ(Read(logo, "whatever.avpk"), "the sky");
}

TEST_F(FilmsTest, OnesThatCameWithTheClientOpenByTheirAddresses) {
    const std::string usual = engine::PackagedFolder();
    const test::TemporaryFolder folder;
    engine::SetPackagedFolder(folder.Path());
    engine::WriteFile(folder / "film.mp4", SampleFilm::Film());
    auto& player = engine::SceneObject::Make("film").Add<engine::VideoPlayer>();
    int opened = 0;
    SetAddressablesUrlVideo(player, "film.mp4", engine::Callback<void()>([&] { ++opened; }));
    for (const char* missing : {"", "missing.mp4"})
        SetAddressablesUrlVideo(player, missing, engine::Callback<void()>([&] { opened = -100; }));
    EXPECT_TRUE(Await([&] { return opened == 1; }));
    engine::SetPackagedFolder(usual);
}

TEST_F(FilmsTest, AMapIsSeenInItsFilmOnceThatIsThere) {
    constexpr int32_t with_film = 1200001, other = 1200002;
    Keep("map_skin_preview/1200001.avpk", SampleFilm::Packed());
    const engine::Widget<FieldView> field = Put<FieldView>(root, "field", {0, 0, 400, 400});
    const auto film = [&] { return field->Object().Find("film"); };
    PlayMapPreviewVideo(field, other);
    EXPECT_FALSE(film());
    PlayMapPreviewVideo(field, with_film);
    ASSERT_TRUE(film());
    EXPECT_TRUE(Await([&] { return film()->Get<BackgroundVideoPlayer>()->IsPlaying(); }));
    PlayMapPreviewVideo(field, other);
    EXPECT_FALSE(film()->Active());
}

TEST_F(FilmsTest, AHeroMovesOnceHisFilmIsThere) {
    HeroFigure& figure = Put<HeroFigure>(root, "hero", {0, 0, 400, 400});
    constexpr int32_t with_clips = 600500;
    figure.Show(with_clips);
    EXPECT_FALSE(figure.Moves());
    EXPECT_TRUE(figure.IsIdle());
    const SkinVideoVO& clips = *HeroConfigManager::Instance().TryGetSkinVideoVO(with_clips);
    const engine::Bytes film = SampleFilm::Packed();
    for (const std::string& clip : {clips.enter_clip, clips.idle_clip, clips.shot_clip}) Keep(clip, film);
    figure.Enter(with_clips);
    EXPECT_TRUE(figure.Moves());
    EXPECT_FALSE(figure.IsIdle()) << "he comes in";
    EXPECT_TRUE(Await([&] { return figure.CanStrike(); }));
    figure.Strike();
    EXPECT_TRUE(Await([&] { return !figure.IsIdle(); }));
    SettingManager::Instance().Change(Option::is_memory_optimize, 1);
    figure.Enter(with_clips);
    EXPECT_FALSE(figure.Moves()) << "films take memory";
    SettingManager::Instance().Change(Option::is_memory_optimize, 0);

    // One whose film is broken is painted.
    Keep(clips.enter_clip, engine::AsBytes("nothing"));
    Keep(clips.idle_clip, engine::AsBytes("nothing"));
    figure.Enter(with_clips);
    EXPECT_TRUE(Await([&] { return !figure.Moves(); }));
    EXPECT_TRUE(figure.IsIdle());
}

}  // namespace
}  // namespace game
