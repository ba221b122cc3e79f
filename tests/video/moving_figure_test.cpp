#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/io/files.h"
#include "tests/engine/ui/ui_test.h"
#include "tests/video/sample_films.h"
#include "video/background_video_player.h"
#include "video/character_anim_controller.h"

namespace game {
namespace {

using engine::Pixel;

// Films that came with the client, shown on a place of 64 x 64 pixels.
struct MovingFigureTest : engine::UiTest {
    MovingFigureTest() { engine::SetPackagedFolder(folder.Path()); }

    void Keep(const std::string& path, const engine::Bytes& file) { engine::WriteFile(folder / path, file); }
    Pixel At(int x, int y) { return Shot().At(static_cast<int>(place.x) + x, static_cast<int>(place.y) + y); }
    bool IsSeen() { return At(32, 40) != background; }

    const test::TemporaryFolder folder;
    const engine::Rect place = {100, 100, 64, 64};
    const Pixel background = At(0, 0);
};

struct CharacterAnimControllerTest : MovingFigureTest {
    CharacterAnimControllerTest() {
        const engine::Bytes film = SampleFilm::Packed();
        for (const char* name : {"enter.avpk", "idle.avpk", "shot.avpk", "random.avpk"}) Keep(name, film);
        figure.useExternalConfig = true;
        figure.enterFadeDuration = 0;
        figure.lost.Add([&] { ++losses; });
    }

    CharacterAnimController& figure = Put<CharacterAnimController>(root, "figure", place);
    int losses = 0;
};

TEST_F(CharacterAnimControllerTest, ComesInBreathesAndStrikesWithoutAGap) {
    figure.SwitchCharacter("enter.avpk", "idle.avpk", {}, "shot.avpk");
    EXPECT_TRUE(figure.IsIdle());
    figure.Enter();
    EXPECT_FALSE(figure.IsIdle());
    ASSERT_TRUE(Await([&] { return IsSeen(); }));
    EXPECT_EQ(At(1, 1), background) << "transparent around him";
    EXPECT_GT(At(32, 40).r, 40) << "red above";
    EXPECT_GT(At(32, 24).g, 40);

    int gaps = 0;
    const auto goes_on = [&](auto done) {
        return Await([&] {
            gaps += !IsSeen();
            return done();
        });
    };
    EXPECT_TRUE(goes_on([&] { return figure.IsIdle(); }));
    figure.TriggerShoot();
    EXPECT_TRUE(goes_on([&] { return !figure.IsIdle(); }));
    figure.TriggerShoot();  // he's at it
    EXPECT_TRUE(goes_on([&] { return figure.IsIdle(); }));
    EXPECT_EQ(gaps, 0);
    EXPECT_EQ(losses, 0);
}

TEST_F(CharacterAnimControllerTest, DoesSomethingElseNowAndThen) {
    figure.SwitchCharacter("", "idle.avpk", {"random.avpk"}, "");
    EXPECT_TRUE(Await([&] { return !figure.IsIdle(); }));
    EXPECT_TRUE(Await([&] { return figure.IsIdle(); }));
    EXPECT_EQ(figure.GetAllClipPaths(), (std::vector<std::string>{"idle.avpk", "random.avpk"}));
    // He's forgotten while nobody sees him, and breathes when he's seen again.
    figure.Object().SetActive(false);
    runtime.Frame();
    figure.Object().SetActive(true);
    EXPECT_TRUE(Await([&] { return IsSeen(); }));
}

TEST_F(CharacterAnimControllerTest, MissingClipsStopNobody) {
    Keep("broken.avpk", PackFilm(engine::AsBytes("no film"), {}));
    for (const std::string bad : {"missing.avpk", "broken.avpk"}) {
        const engine::LogCapture log;
        figure.SwitchCharacter(bad, "idle.avpk", {bad}, bad);
        figure.Enter();
        EXPECT_TRUE(Await([&] { return figure.IsIdle() && IsSeen(); })) << bad;
        figure.TriggerShoot();
        for (int i = 0; i < 200; ++i) {
            runtime.Frame();
            ASSERT_TRUE(figure.IsIdle());
        }
        EXPECT_EQ(losses, 0);
        // Nothing at all is left: whoever shows him hears of it once.
        figure.SwitchCharacter(bad, bad, {}, "");
        figure.Enter();
        EXPECT_TRUE(Await([&] { return losses == 1; })) << bad;
        EXPECT_TRUE(figure.IsIdle());
        for (int i = 0; i < 50; ++i) runtime.Frame();
        EXPECT_EQ(std::exchange(losses, 0), 1);
    }
}

TEST_F(CharacterAnimControllerTest, PlaysOneClipAtATimeForATimeline) {
    figure.SwitchCharacter("", "idle.avpk", {}, "");
    figure.EnterTimelineMode();
    int ends = 0;
    figure.PlayClipForTimeline("shot.avpk", engine::Callback<void()>([&] { ++ends; }));
    EXPECT_TRUE(Await([&] { return ends == 1; }));
    figure.PlayClipForTimeline("missing.avpk", engine::Callback<void()>([&] { ++ends; }));
    EXPECT_TRUE(Await([&] { return ends == 2; }));
    figure.ExitTimelineMode();
    EXPECT_TRUE(Await([&] { return IsSeen(); }));
}

struct BackgroundVideoPlayerTest : MovingFigureTest {
    BackgroundVideoPlayerTest() {
        film.SuppressAutoPlay = true;
        film.first_frame.Add([&] { ++begins; });
        film.failed.Add([&] { ++failures; });
    }
    BackgroundVideoPlayer& film = Put<BackgroundVideoPlayer>(root, "film", place);
    int begins = 0, failures = 0;
};

TEST_F(BackgroundVideoPlayerTest, PlaysTheLatestFilmThatItIsAskedFor) {
    Keep("packed.avpk", SampleFilm::Packed());
    Keep("plain.mp4", SampleFilm::Film());
    film.ChangeVideo("missing.avpk");
    film.ChangeVideo("packed.mp4");  // is packed
    EXPECT_TRUE(Await([&] { return begins == 1; }));
    EXPECT_EQ(At(1, 1), background);
    film.ChangeVideo("plain.mp4");
    EXPECT_TRUE(Await([&] { return begins == 2; }));
    EXPECT_NE(At(1, 1), background);
    EXPECT_EQ(failures, 0);
    film.ChangeVideo("missing.avpk");
    EXPECT_TRUE(Await([&] { return failures == 1; }));
}

TEST_F(MovingFigureTest, PlainFilmsAreTransparentByWhatStandsBesideThem) {
    const engine::Bytes masks =
        SampleFilm::Masks({.codec = MaskPlan::Codec::Blocks, .has_short_header = true});
    Keep("masked.mp4", {});
    Keep("masked.alpha", masks);
    Keep("above.mp4", {});
    engine::WriteTextFile(folder / "above.dualstream", R"({"mode": "tb", "originalWidth": 64})");
    Keep("beside.mp4", {});
    engine::WriteTextFile(folder / "beside.dualstream", R"({"mode": "LR"})");
    const auto& finish = [&](const std::string& path, engine::FilmFrame frame) {
        const std::shared_ptr<Clip> clip = Clip::Open({.path = path}, {});
        engine::VideoPlayer player;
        clip->PutOn(player, "clip");
        player.finish(frame);
        return frame;
    };
    engine::FilmFrame frame{64, 64, 0, std::vector<uint32_t>(64 * 64, 0xffffffff)};
    frame = finish("masked.mp4", frame);
    EXPECT_EQ(frame.pixels[0], 0u);
    EXPECT_EQ(frame.pixels[32 * 64 + 32], 0xffffffffu);
    // Two pixels: one is red, the other one says that it's opaque by half.
    const auto joined = finish("above.mp4", {1, 2, 0, {0xff808080, 0xffff0000}});
    EXPECT_EQ(joined.height, 1);
    EXPECT_EQ(joined.pixels, std::vector<uint32_t>{0x80800000});
    EXPECT_EQ(finish("beside.mp4", {2, 1, 0, {0xffff0000, 0xff808080}}).pixels,
              std::vector<uint32_t>{0x80800000});
}

}  // namespace
}  // namespace game
