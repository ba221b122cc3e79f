#include "engine/video/video_player.h"

#include <algorithm>
#include <chrono>
#include <cstdlib>
#include <fstream>
#include <gtest/gtest.h>
#include <malloc.h>
#include <mutex>
#include <random>
#include <thread>

#include "engine/core/error.h"
#include "engine/io/files.h"
#include "engine/scene/runtime.h"
#include "engine/video/film_reader.h"
#include "tests/video/sample_films.h"

namespace engine {
namespace {

using game::SampleFilm;

struct VideoPlayerTest : testing::Test {
    VideoPlayerTest() {
        player.failed.Add([&](const std::string&) { ++failures; });
        player.prepared.Add([&] { ++preparations; });
        player.first_frame.Add([&] { ++first_frames; });
        player.ended.Add([&] { ++ends; });
    }

    std::string Keep(const Bytes& film) {
        WriteFile(folder / "film.mp4", film);
        return folder / "film.mp4";
    }
    template <class Done>
    bool Await(Done done) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(60);
        while (!done() && std::chrono::steady_clock::now() < end) {
            runtime.Frame();
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
        return done();
    }

    const test::TemporaryFolder folder;
    // The film's own thread uses them as long as there is a player.
    std::mutex mutex;
    std::vector<FilmFrame> seen;

    Runtime runtime;
    VideoPlayer& player = SceneObject::Make("film").Add<VideoPlayer>();
    int failures = 0, preparations = 0, first_frames = 0, ends = 0;
};

TEST_F(VideoPlayerTest, TellsInALaterFrameThatThereIsNoFilm) {
    player.source = folder / "nothing.mp4";
    player.Prepare();
    player.Play();
    EXPECT_EQ(failures, 0);
    EXPECT_TRUE(Await([&] { return failures > 0; }));
    player.Play();
    player.Stop();
    for (int i = 0; i < 20; ++i) runtime.Frame();
    EXPECT_EQ(failures, 1);
    EXPECT_FALSE(player.target);
}

TEST_F(VideoPlayerTest, ShowsAFilmFromItsFirstPictureToItsLast) {
    player.finish = [&](FilmFrame& frame) {
        const std::lock_guard lock(mutex);
        seen.push_back(frame);
    };
    player.source = Keep(SampleFilm::Film());
    player.Prepare();
    ASSERT_TRUE(Await([&] { return first_frames == 1; }));
    EXPECT_EQ(player.target->Width(), SampleFilm::size);
    for (int i = 0; i < 100; ++i) runtime.Frame();
    EXPECT_FALSE(player.IsPlaying()) << "nobody has asked for it";

    player.Play();
    EXPECT_TRUE(player.IsPlaying());
    ASSERT_TRUE(Await([&] { return !player.IsPlaying(); }));
    EXPECT_EQ(ends, 1);
    const uint64_t last_picture = player.target->Revision();
    player.Rewind();
    EXPECT_TRUE(Await([&] { return player.target->Revision() != last_picture; }));
    EXPECT_FALSE(player.IsPlaying());
    {
        const std::lock_guard lock(mutex);
        EXPECT_EQ(seen.front().stamp, 0);
        EXPECT_EQ(seen.front().pixels.front() & 0xffff00ff, 0xff000000) << "green below";
        EXPECT_GT(seen.front().pixels.back() >> 16 & 0xff, 40u) << "red above";
        seen.clear();
    }
    player.Play();
    ASSERT_TRUE(Await([&] { return ends == 2; }));
    const std::lock_guard lock(mutex);
    // A busy machine may leave out some pictures, but not all.
    EXPECT_LT(seen.front().stamp, 2'000'000) << "from the beginning";
    EXPECT_EQ(preparations, 1);
    EXPECT_EQ(failures, 0);
}

TEST_F(VideoPlayerTest, BeginsAnewUntilItIsToldToEnd) {
    player.source = Keep(SampleFilm::Film());
    player.looping = true;
    player.Play();
    ASSERT_TRUE(Await([&] { return ends >= 3; }));
    EXPECT_TRUE(player.IsPlaying());
    player.looping = false;
    ASSERT_TRUE(Await([&] { return !player.IsPlaying(); }));
    player.looping = true;
    player.Play();
    player.Object().SetActive(false);
    EXPECT_FALSE(player.IsPlaying());
}

TEST_F(VideoPlayerTest, IsHeardAsLongAsTheFilmLasts) {
    const auto tone = std::make_shared<Sound>(Sound{44100, 1, std::vector<int16_t>(22050, 9000)});
    player.source = Keep(SampleFilm::Film(tone));
    player.audio = player.Object().Add<AudioSource>();
    player.Play();
    ASSERT_TRUE(Await([&] { return player.IsPlaying(); }));
    EXPECT_TRUE(player.audio->IsPlaying());
    EXPECT_NEAR(player.audio->Clip()->Length(), 0.5, 0.06);
    player.Stop();
    EXPECT_FALSE(player.audio->IsPlaying());

    const test::TemporaryFolder other;
    player.source = other / "silent.mp4";
    WriteFile(player.source, SampleFilm::Film());
    player.Play();
    ASSERT_TRUE(Await([&] { return player.IsPlaying(); }));
    EXPECT_FALSE(player.audio->IsPlaying());
}

// CHANGED_INPUTS=1000000 tries so many, others for each --gtest_random_seed.
TEST(FilmReaderUntrusted, ChangedFilmsEndOrAreRefused) {
    const char* const wanted = std::getenv("CHANGED_INPUTS");
    const int count = wanted ? std::atoi(wanted) : 100;
    const test::TemporaryFolder folder;
    const auto tone = std::make_shared<Sound>(Sound{44100, 1, std::vector<int16_t>(4410, 9000)});
    const Bytes good = SampleFilm::Film(tone);
    const std::string path = folder / "film.mp4";
    const std::atomic<bool> cancelled = false;
    std::mt19937 random(static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed()));
    int played = 0, refused = 0;
    for (int i = 0; i < count; ++i) {
        Bytes film = good;
        if (i % 16 == 0) film.resize(random() % film.size());
        for (unsigned change = 0; change <= random() % 4 && !film.empty(); ++change) {
            // Half of them where its parts are described.
            const size_t most = random() % 2 ? film.size() : std::min<size_t>(film.size(), 2000);
            film[random() % most] = static_cast<uint8_t>(random());
        }
        std::ofstream(path, std::ios::binary)
            .write(reinterpret_cast<const char*>(film.data()), static_cast<std::streamsize>(film.size()));
        try {
            FilmReader reader(path, cancelled);
            FilmFrame frame;
            for (int picture = 0; picture < 3 * SampleFilm::count && reader.Next(); ++picture)
                reader.Paint(frame);
            reader.Rewind();
            reader.Next();
            ++played;
        } catch (const Error&) {
            ++refused;
        }
        try {
            FilmReader::ReadSound(path, cancelled);
        } catch (const Error&) {
        }
    }
    EXPECT_GT(played, 0);
    EXPECT_GT(refused, 0);
}

// A number of four bytes, so far behind the name of its table.
void Claim(Bytes& film, std::string_view table, int at, uint32_t number) {
    const auto found = std::search(film.begin(), film.end(), table.begin(), table.end());
    for (int i = 0; i < 4; ++i) found[at + i] = static_cast<uint8_t>(number >> (24 - 8 * i));
}

TEST(FilmReaderUntrusted, AFewBytesTakeLittleMemory) {
    Bytes film = SampleFilm::Film();
    constexpr uint32_t pictures = 50'000'000;
    Claim(film, "stsz", 8, 1);  // each is one byte
    Claim(film, "stsz", 12, pictures);
    Claim(film, "stsc", 16, pictures);  // all of them stand in one piece
    const test::TemporaryFolder folder;
    WriteFile(folder / "film.mp4", film);
    const std::atomic<bool> cancelled = false;
    const size_t before = mallinfo2().hblkhd;
    const FilmReader reader(folder / "film.mp4", cancelled);
    EXPECT_LT(mallinfo2().hblkhd, before + (size_t{64} << 20));
}

TEST(FilmReaderUntrusted, NoSoundHasOneSampleASecond) {
    Bytes film = SampleFilm::Film(std::make_shared<Sound>(Sound{8000, 2, std::vector<int16_t>(9600, 9000)}));
    Claim(film, "mp4a", 28, 1 << 16);
    Claim(film, "esds", 0, 0x65736400);  // it would know better
    const test::TemporaryFolder folder;
    WriteFile(folder / "film.mp4", film);
    const std::atomic<bool> cancelled = false;
    EXPECT_THROW(FilmReader::ReadSound(folder / "film.mp4", cancelled), Error);
}

}  // namespace
}  // namespace engine
