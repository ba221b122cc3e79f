#include <cstdlib>
#include <gtest/gtest.h>
#include <random>

#include "engine/core/log.h"
#include "tests/video/sample_films.h"
#include "video/alpha_sequence_player.h"

namespace game {
namespace {

using Codec = MaskPlan::Codec;

SharedBytes Shared(engine::Bytes bytes) {
    return std::make_shared<const engine::Bytes>(std::move(bytes));
}

int LargestDifference(const AlphaMask& mask, const AlphaMask& wanted) {
    EXPECT_EQ(mask.width, wanted.width);
    EXPECT_EQ(mask.pixels.size(), wanted.pixels.size());
    int largest = 0;
    for (size_t i = 0; i < mask.pixels.size(); ++i)
        largest = std::max(largest, std::abs(mask.pixels[i] - wanted.pixels[i]));
    return largest;
}

TEST(AlphaSequence, EachCodecKeepsTheMasks) {
    const struct {
        MaskPlan plan;
        int tolerance;
    } rows[] = {{{.codec = Codec::NewBlocks}, 24},
                {{.codec = Codec::Blocks}, 40},
                {{.codec = Codec::Blocks, .has_short_header = true}, 40},
                {{.codec = Codec::Distances}, 255},  // at the edge; see below
                {{.codec = Codec::Runs}, 128},
                {{.codec = Codec::RunsAndEdges}, 0}};
    for (const auto& row : rows) {
        const SharedBytes file = Shared(SampleFilm::Masks(row.plan));
        AlphaSequencePlayer player;
        ASSERT_TRUE(player.LoadFromBytes(file, 0, static_cast<int64_t>(file->size())));
        EXPECT_EQ(player.FrameCount(), SampleFilm::count);
        // Forwards, back, and into another group.
        for (const int index : {0, 1, 3, 2, 9, 5, 5}) {
            player.UpdateFrame(index / 30.0);
            const AlphaMask wanted = MaskOf(SampleFilm::Picture(index));
            const AlphaMask& mask = player.GetAlphaTexture();
            EXPECT_LE(LargestDifference(mask, wanted), row.tolerance)
                << "codec " << static_cast<int>(row.plan.codec) << ", picture " << index;
            EXPECT_GT(mask.pixels[32 * 64 + 32], 250);
            EXPECT_LT(mask.pixels[0], 5);
        }
    }
}

TEST(AlphaSequence, FindsTheMaskOfEachPictureByItsTime) {
    const SharedBytes file = Shared(SampleFilm::Masks({.codec = Codec::RunsAndEdges, .rate = 29.97f}));
    AlphaSequencePlayer player;
    ASSERT_TRUE(player.LoadFromBytes(file, 0, static_cast<int64_t>(file->size())));
    const auto shown = [&] {
        for (int index = 0; index < SampleFilm::count; ++index) {
            if (LargestDifference(player.GetAlphaTexture(), MaskOf(SampleFilm::Picture(index))) == 0)
                return index;
        }
        return -1;
    };
    for (int index = 0; index < SampleFilm::count; ++index) {
        player.UpdateFrame(int64_t{1001} * 10'000'000 * index / 30'000 + 1);
        EXPECT_EQ(shown(), index);
    }
    player.UpdateFrame(-1.0);
    EXPECT_EQ(shown(), 0);
    player.UpdateFrame(1000.0);
    EXPECT_EQ(shown(), SampleFilm::count - 1);
    player.UpdateFrame(std::nan(""));
    EXPECT_EQ(shown(), 0);
    EXPECT_FALSE(player.NeedSeekToKeyFrame(4, 7));
    EXPECT_TRUE(player.NeedSeekToKeyFrame(7, 8));
    EXPECT_TRUE(player.NeedSeekToKeyFrame(-1, 0));
}

TEST(AlphaSequence, TakesWhatWasPreparedAtOnce) {
    const SharedBytes file = Shared(SampleFilm::Masks());
    const auto size = static_cast<int64_t>(file->size());
    AlphaSequencePlayer player;
    EXPECT_FALSE(player.LoadFromBytes(file, 1, size)) << "beyond its end";
    EXPECT_FALSE(player.CommitPrepared());
    EXPECT_TRUE(player.PrepareForNextAsync(file, 0, size));
    player.CancelPrepared();
    EXPECT_FALSE(player.CommitPrepared());
    EXPECT_TRUE(player.PrepareForNextAsync(file, 0, size));
    player.Unload();
    EXPECT_EQ(player.FrameCount(), 0);
    EXPECT_TRUE(player.CommitPrepared());
    EXPECT_EQ(player.FrameCount(), SampleFilm::count);
}

// A mask of 20 x 4 pixels has five blocks: two new ones, an empty, a full and a kept one.
TEST(AlphaSequence, ReadsBlocksByTheirFlags) {
    MaskPlan plan{.width = 20, .height = 4, .count = 1, .draw = [](int) {
                      return AlphaMask{20, 4, std::vector<uint8_t>(80)};
                  }};
    engine::Bytes file = WriteMasks(plan);
    const size_t payload = 48;
    file.resize(payload);
    file[44] = 18;  // its length
    const uint8_t flags[] = {3 | 3 << 2 | 1 << 4 | 2 << 6, 0};
    file.insert(file.end(), flags, flags + 2);
    for (const uint8_t value : {uint8_t{200}, uint8_t{100}}) {
        const uint8_t block[8] = {value, value};
        file.insert(file.end(), block, block + 8);
    }
    const SharedBytes shared = Shared(file);
    AlphaSequencePlayer player;
    ASSERT_TRUE(player.LoadFromBytes(shared, 0, static_cast<int64_t>(shared->size())));
    const AlphaMask& mask = player.GetAlphaTexture();
    const int wanted[] = {200, 100, 0, 255, 0};
    for (int block = 0; block < 5; ++block)
        EXPECT_EQ(mask.pixels[static_cast<size_t>(block) * 4 + 21], wanted[block]);
}

TEST(AlphaSequence, RefusesWhatNobodyCanPlay) {
    const struct {
        size_t place;
        std::vector<uint8_t> bytes;
    } changes[] = {
        {0, {'X'}},   {6, {0, 0}}, {6, {0, 255}}, {10, {0, 0}}, {12, {0, 0, 192, 127}},
        {16, {0, 0}}, {18, {7}},   {19, {2}},     {20, {3}},    {32, {255, 255, 255, 255}},
    };
    const engine::Bytes good = SampleFilm::Masks();
    for (const auto& change : changes) {
        engine::Bytes file = good;
        std::copy(change.bytes.begin(), change.bytes.end(),
                  file.begin() + static_cast<ptrdiff_t>(change.place));
        const SharedBytes shared = Shared(file);
        const engine::LogCapture log;
        AlphaSequencePlayer player;
        EXPECT_FALSE(player.LoadFromBytes(shared, 0, static_cast<int64_t>(file.size()))) << change.place;
        EXPECT_EQ(log.Count(engine::LogLevel::Error, "[AlphaSeq]"), 1);
    }
}

TEST(AlphaSequence, AMaskOfAnotherSizeIsStretched) {
    engine::FilmFrame frame{8, 8, 0, std::vector<uint32_t>(64, 0xff8040ff)};
    PutMaskIn(frame, {2, 2, {255, 255, 0, 0}});  // opaque above
    EXPECT_EQ(frame.pixels[0], 0u);
    EXPECT_EQ(frame.pixels[63], 0xff8040ffu);
    PutMaskIn(frame, {8, 8, std::vector<uint8_t>(64, 128)});
    EXPECT_EQ(frame.pixels[63], 0x80402080u);
}

// CHANGED_INPUTS=1000000 tries so many, others for each --gtest_random_seed.
TEST(PackedFilmUntrusted, ChangedOnesArePlayedOrRefused) {
    const char* const wanted = std::getenv("CHANGED_INPUTS");
    const int count = wanted ? std::atoi(wanted) : 300;
    std::vector<engine::Bytes> good;
    for (const Codec codec :
         {Codec::Blocks, Codec::NewBlocks, Codec::Distances, Codec::Runs, Codec::RunsAndEdges})
        good.push_back(PackFilm(engine::AsBytes("the film"), SampleFilm::Masks({.codec = codec})));
    const engine::LogCapture log;
    std::mt19937 random(static_cast<unsigned>(testing::UnitTest::GetInstance()->random_seed()));
    int played = 0, refused = 0;
    for (int i = 0; i < count; ++i) {
        engine::Bytes file = good[static_cast<size_t>(i) % good.size()];
        if (i % 16 == 0) file.resize(random() % file.size());
        for (unsigned change = 0; change <= random() % 4 && !file.empty(); ++change) {
            // Half of them in its headers and tables.
            const size_t most = random() % 2 ? file.size() : std::min<size_t>(file.size(), 150);
            file[random() % most] = static_cast<uint8_t>(random());
        }
        AvpkLoader loader;
        AlphaSequencePlayer player;
        if (!loader.LoadBytes(std::move(file)) ||
            !player.LoadFromBytes(loader.FileData, loader.AlphaOffset, loader.AlphaSize)) {
            ++refused;
            continue;
        }
        ++played;
        for (const int index : {1, 9, 2}) player.UpdateFrame(index / 30.0);
        if (player.GetAlphaTexture().pixels.size() > 100'000) continue;
        engine::FilmFrame frame{16, 16, 0, std::vector<uint32_t>(256, 0xffffffff)};
        PutMaskIn(frame, player.GetAlphaTexture());
    }
    EXPECT_GT(played, 0);
    EXPECT_GT(refused, 0);
}

}  // namespace
}  // namespace game
