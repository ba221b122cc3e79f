#include "video/avpk_loader.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "tests/support/temporary_folder.h"

namespace game {
namespace {

using engine::Bytes;
using engine::ErrorKind;

Bytes FileOf(std::vector<uint8_t> header, std::string_view payload) {
    header.resize(20);
    header.insert(header.end(), payload.begin(), payload.end());
    return header;
}

TEST(AvpkLoader, PutsTheFilmTogether) {
    AvpkLoader loader;
    const Bytes stored =
        FileOf({'A', 'V', 'P', 'K', 2, 0, 3, 0, 8, 0, 0, 0, 4, 0, 0, 0}, "MMMAAAATTTTT+more");
    ASSERT_TRUE(loader.LoadBytes(stored));
    const std::string_view file = engine::AsText(*loader.FileData);
    EXPECT_EQ(file.substr(static_cast<size_t>(loader.Mp4Offset), static_cast<size_t>(loader.Mp4Size)),
              "MMMTTTTT");
    EXPECT_EQ(file.substr(static_cast<size_t>(loader.AlphaOffset), static_cast<size_t>(loader.AlphaSize)),
              "AAAA");
    loader.Unload();
    EXPECT_FALSE(loader.IsLoaded());
    EXPECT_TRUE(loader.LoadBytes(FileOf({'A', 'V', 'P', 'K', 2}, "")));
    EXPECT_FALSE(loader.HasAlpha());
}

TEST(AvpkLoader, SaysWhatIsWrong) {
    const struct {
        Bytes file;
        std::string_view problem;
    } rows[] = {
        {Bytes(19), "File too small: 19 bytes"},
        {Bytes(20), "Invalid magic: 0x00000000 (expected 0x4B505641)"},
        {FileOf({'A', 'V', 'P', 'K', 1}, ""), "Unsupported version: 1 (expected 2)"},
        {FileOf({'A', 'V', 'P', 'K', 2, 0, 9, 0, 8}, "12345678"), "Invalid strippedSize: 9 (mp4Size=8)"},
        {FileOf({'A', 'V', 'P', 'K', 2, 0, 0, 0, 8, 0, 0, 0, 1}, "12345678"),
         "File truncated: 28 < expected 29"},
        // Their sum would fit if it was counted in 32 bits.
        {FileOf({'A', 'V', 'P', 'K', 2, 0, 0, 0, 255, 255, 255, 127, 255, 255, 255, 127}, ""),
         "File truncated"},
        {FileOf({'A', 'V', 'P', 'K', 2, 0, 0, 0, 8, 0, 0, 0, 248, 255, 255, 255}, "12345678"),
         "File truncated"},
    };
    for (const auto& row : rows) {
        const engine::LogCapture log;
        EXPECT_FALSE(AvpkLoader().LoadBytes(row.file));
        EXPECT_EQ(log.Count(engine::LogLevel::Error, row.problem), 1) << row.problem;
    }
}

TEST(AvpkLoader, KnowsItsFilesByTheirNames) {
    EXPECT_TRUE(AvpkLoader::IsAvpkFile("a.AVPK"));
    EXPECT_FALSE(AvpkLoader::IsAvpkFile("a.avpk?1"));
    EXPECT_FALSE(AvpkLoader::IsAvpkFile(""));
    EXPECT_EQ(AvpkLoader::GetAvpkPath("v1.2/a.mp4"), "v1.2/a.avpk");
    EXPECT_EQ(AvpkLoader::GetAvpkPath("v1.2/a"), "v1.2/a.avpk");
    EXPECT_EQ(AvpkLoader::GetAvpkPath(""), "");
}

struct AvpkSourceTest : testing::Test {
    AvpkSourceTest() {
        engine::SetPersistentFolder(folder / "own");
        engine::SetPackagedFolder(folder / "packaged");
        engine::WriteTextFile(folder / "own/films/a.avpk", "own");
        engine::WriteTextFile(folder / "packaged/a.avpk", "a");
        engine::WriteTextFile(folder / "packaged/b.avpk", "b");
        engine::WriteTextFile(folder / "own/films2/secret", "secret");
    }
    static std::string Read(IAvpkSource& source, const std::string& path) {
        try {
            return std::string(engine::AsText(source.ReadAllAsync(path, {})));
        } catch (const engine::Error& error) {
            return engine::Concat(NameOf(error.Kind()), ": ", error.what());
        }
    }

    const test::TemporaryFolder folder;
};

TEST_F(AvpkSourceTest, TheFirstThatHasAFilmAnswers) {
    FallbackSource source(
        {std::make_shared<PersistentDataSource>("films"), std::make_shared<StreamingAssetsSource>()});
    EXPECT_EQ(source.Name(), "Fallback[PersistentData,StreamingAssets]");
    EXPECT_EQ(Read(source, "\\a.avpk"), "own");
    EXPECT_EQ(Read(source, "b.avpk"), "b");
    EXPECT_TRUE(source.ExistsAsync("b.avpk", {}));
    EXPECT_FALSE(source.ExistsAsync("c.avpk", {}));
    EXPECT_TRUE(
        Read(source, "c.avpk").ends_with("Tried: [PersistentData: not found | StreamingAssets: not found]"));
    std::stop_source cancelled;
    cancelled.request_stop();
    EXPECT_THROW(source.ReadAllAsync("a.avpk", cancelled.get_token()), Cancelled);
}

TEST_F(AvpkSourceTest, NoPathLeadsOut) {
    PersistentDataSource own("films");
    StreamingAssetsSource packaged;
    for (const std::string path : {"", "../films2/secret", "x/../../films2/secret"}) {
        EXPECT_TRUE(Read(own, path).starts_with(NameOf(ErrorKind::Argument))) << path;
        EXPECT_TRUE(Read(packaged, path).starts_with(NameOf(ErrorKind::Argument))) << path;
    }
    EXPECT_EQ(Read(own, "x/../a.avpk"), "own");
    EXPECT_TRUE(Read(packaged, "x/../a.avpk").starts_with(NameOf(ErrorKind::Argument)));
}

}  // namespace
}  // namespace game
