/*
 * Checks the encrypted records that are saved under a key, and some plain file helpers. Each test
 * points the persistent folder at a temporary one, saves through FileSystem and then often reads
 * or damages the file itself by its path. Reading answers with no value when a record is absent,
 * damaged or under another key, while saving throws for a bad key or an empty text and logs when
 * the disk refuses.
 */
#include "base/storage/file_system.h"

#include <cstdio>
#include <gtest/gtest.h>

#include "base/storage/storage_keys.h"
#include "engine/core/error.h"
#include "engine/core/log.h"
#include "tests/support/killed_process.h"
#include "tests/support/temporary_folder.h"

namespace tolvi {
namespace {

using engine::ErrorKind;

struct PrivateRecords : testing::Test {
    PrivateRecords() { engine::SetPersistentFolder(folder.Path()); }
    // Keys stay set beyond a test, so they are put back for the next one.
    ~PrivateRecords() override { StorageKeys::Set({}); }

    // Leads straight to a record's file, so tests can inspect or damage it without going through
    // FileSystem.
    std::string PathOf(const std::string& key) const { return folder / ("en_save_db/" + key); }

    const test::TemporaryFolder folder;
};

using PrivateRecordsUntrusted = PrivateRecords;

std::string Hex(std::string_view text) {
    std::string hex;
    for (const char character : text) {
        char digits[3];
        // Where char is signed, a byte such as E7 would widen to ffffffe7 without the cast, and
        // the three-character buffer would keep just "ff".
        std::snprintf(digits, sizeof digits, "%02x", static_cast<unsigned char>(character));
        hex += digits;
    }
    return hex;
}

std::string OutputOf(const std::string& command) {
    std::string output;
    FILE* const pipe = popen(command.c_str(), "r");
    // Kept as an int, so that a byte FF in the output is not taken for the end.
    for (int character; (character = std::fgetc(pipe)) != EOF;) output += static_cast<char>(character);
    EXPECT_EQ(pclose(pipe), 0) << command;
    return output;
}

TEST_F(PrivateRecords, AnyToolWithTheKeysCanReadThem) {
    const StorageKeys keys{.store_key = "0123456789abcdef", .store_vector = "a vector, 16 by."};
    StorageKeys::Set(keys);
    const std::string accounts = R"({"last_account_id":1,"account":"玩家"})";
    FileSystem::SaveEncryptionDB("LOGIN_DB", accounts);
    EXPECT_EQ(FileSystem::ReadEncryptionDB("LOGIN_DB"), accounts);
    // Decrypts the file with an independent tool. This holds the format to plain AES-128-CBC with
    // nothing added before or after, which reading back through FileSystem alone could not show.
    EXPECT_EQ(OutputOf("openssl enc -d -aes-128-cbc -K " + Hex(keys.store_key) + " -iv " +
                       Hex(keys.store_vector) + " -in " + PathOf("LOGIN_DB")),
              accounts);

    // A whole block of padding when the text fills its last one.
    for (const auto& [length, size] : {std::pair{15, 16}, {16, 32}}) {
        FileSystem::SaveEncryptionDB("size", std::string(length, 'x'));
        EXPECT_EQ(engine::FileSize(PathOf("size")), size);
    }
    StorageKeys::Set({.store_key = "another key here"});
    // A different key of the right length gives no value instead of garbage, whereas one of the
    // wrong length is refused as soon as it is set.
    EXPECT_FALSE(FileSystem::ReadEncryptionDB("LOGIN_DB"));
    EXPECT_THROW(StorageKeys::Set({.store_key = "short"}), engine::Error);
}

TEST_F(PrivateRecordsUntrusted, DamagedOnesReadAsNone) {
    EXPECT_FALSE(FileSystem::ReadEncryptionDB("never saved"));
    FileSystem::SaveEncryptionDB("record", std::string(40, 'x'));
    const engine::Bytes whole = FileSystem::ReadAllBytes(PathOf("record"));
    // The 40 characters are padded to 48 bytes. Sizes 15 and 47 end inside a block. 16 and 32 are
    // whole blocks, but the last one then decrypts to plain x's, which are no valid padding.
    for (const size_t size : {0, 15, 16, 32, 47}) {
        engine::WriteFile(PathOf("record"), engine::ByteView(whole).first(size));
        EXPECT_FALSE(FileSystem::ReadEncryptionDB("record")) << size;
    }
}

// Players type some keys themselves, such as the names of line-ups.
TEST_F(PrivateRecordsUntrusted, NeverLeaveTheirFolder) {
    engine::WriteTextFile(folder / "secret", "secret");
    for (const std::string key : {"../secret", "a/b", "a\\b", ".", "..", "", "/etc/passwd"}) {
        // The same bad key throws on saving but reads as none.
        EXPECT_THROW(FileSystem::SaveEncryptionDB(key, "text"), engine::Error) << key;
        EXPECT_FALSE(FileSystem::ReadEncryptionDB(key)) << key;
    }
    // The explicit length keeps the zero byte inside the key; a plain literal would end at "a".
    EXPECT_THROW(FileSystem::SaveEncryptionDB(std::string("a\0b", 3), "text"), engine::Error);
    EXPECT_EQ(engine::ReadTextFile(folder / "secret"), "secret");
    // Dots inside a name are harmless, so a key is not refused merely for containing two of them.
    FileSystem::SaveEncryptionDB("阵容 1..2", "text");
    EXPECT_EQ(FileSystem::ReadEncryptionDB("阵容 1..2"), "text");
}

TEST_F(PrivateRecords, RefuseAnEmptyTextAndKeepTheOldOne) {
    FileSystem::SaveEncryptionDB("record", "old");
    // The refusal has to come before the old file is touched, as the next line shows.
    EXPECT_THROW(FileSystem::SaveEncryptionDB("record", ""), engine::Error);
    EXPECT_EQ(FileSystem::ReadEncryptionDB("record"), "old");

    // What cannot be written is logged, not thrown: no screen stops for it.
    engine::LogCapture log;
    // A folder at the record's path makes writing its file fail.
    engine::MakeFolder(PathOf("blocked"));
    FileSystem::SaveEncryptionDB("blocked", "text");
    EXPECT_GT(log.Count(engine::LogLevel::Error, "blocked"), 0);
}

TEST_F(PrivateRecords, SurviveAKilledProcess) {
    // The text is long, so that a kill can fall in the middle of a write. The number in front is
    // enough to rebuild the whole expected text.
    const auto version = [](int number) { return engine::Concat(number, ' ', std::string(100'000, 'x')); };
    FileSystem::SaveEncryptionDB("LOGIN_DB", version(0));
    int latest = 0;
    const auto save = [&] {
        // Has no end of its own and runs until the process is killed. It goes on from the latest
        // number that check has found.
        for (int number = latest + 1;; ++number) FileSystem::SaveEncryptionDB("LOGIN_DB", version(number));
    };
    const auto check = [&] {
        const std::string text = FileSystem::ReadEncryptionDB("LOGIN_DB").value_or("none");
        // Stops at the space after the number. A lost record reads as "none" and gives 0, which
        // then fails the comparison with version(0).
        const int number = std::atoi(text.c_str());
        EXPECT_EQ(text, version(number));
        // Tells whether a newer version was saved since the last look: with latest at 3 and 7 in
        // the file, latest becomes 7 and the answer is true.
        return std::exchange(latest, number) < number;
    };
    test::KillAtRandomMoments(20, save, check);
}

TEST_F(PrivateRecords, FileHelpersAnswerOrThrow) {
    EXPECT_TRUE(FileSystem::MakeDirectory(folder / "a/b"));
    // False means that the folder was already there, not that making it failed.
    EXPECT_FALSE(FileSystem::MakeDirectory(folder / "a/b"));
    EXPECT_TRUE(FileSystem::WriteToFile(folder / "a/b/file", "\xEF\xBB\xBFtext"));
    // The three bytes in front are the UTF-8 byte order mark, which reading as text drops.
    EXPECT_EQ(FileSystem::ReadAllText(folder / "a/b/file"), "text");
    EXPECT_FALSE(FileSystem::WriteToFile(folder / "a/b", "text"));
    EXPECT_EQ(FileSystem::GetFiles(folder / "a/b"), std::vector{folder / "a/b/file"});
    EXPECT_THROW(FileSystem::GetFiles(folder / "none"), engine::Error);
    EXPECT_THROW(FileSystem::ReadAllBytes(folder / "none"), engine::Error);
    // Without a source nothing may happen to the target: it is neither replaced nor removed, and
    // nothing is thrown.
    FileSystem::MoveFile(folder / "none", folder / "a/b/file");
    EXPECT_TRUE(FileSystem::IsFileExists(folder / "a/b/file"));
}

}  // namespace
}  // namespace tolvi
