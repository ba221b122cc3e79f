/*
 * Checks that files are written whole or not at all, and that reading, moving, listing and
 * deleting give plain answers when things are absent. Each test works in a temporary folder of its
 * own and often ends by counting its entries, since an unfinished write would show up as an extra
 * one. The harder tests break a write on purpose, through a size limit, a killed process or
 * competing threads. They then read the file back, and Version makes a text that betrays any
 * mixture or loss.
 */
#include "engine/io/files.h"

#include <csignal>
#include <filesystem>
#include <gtest/gtest.h>
#include <sys/resource.h>

#include "engine/core/log.h"
#include "engine/io/new_file.h"
#include "tests/support/killed_process.h"
#include "tests/support/temporary_folder.h"

namespace engine {
namespace {

// Counts files and folders directly inside, hidden ones too, but does not look into subfolders.
int EntriesIn(const std::string& folder) {
    return static_cast<int>(std::distance(std::filesystem::directory_iterator(folder), {}));
}

TEST(Files, ContentGoesRoundAndFoldersAppearOnTheWay) {
    const test::TemporaryFolder folder;
    const std::string path = folder / "check//deep//file";
    // The length must be given, or the text would end at its zero byte: five single bytes and one
    // character of three make 8.
    const std::string text("a\0b\r\n\xE4\xBD\xA0", 8);
    ASSERT_TRUE(WriteTextFile(path, text));
    EXPECT_EQ(ReadTextFile(folder / "check/deep/file"), text);
    EXPECT_EQ(FileSize(path), 8);

    // An empty file reads as empty bytes, which differs from the missing value that an absent file
    // gives.
    ASSERT_TRUE(WriteFile(path, {}));
    EXPECT_EQ(ReadFile(path), Bytes());
    // The three bytes in front are the UTF-8 byte order mark, which reading as text drops.
    ASSERT_TRUE(WriteTextFile(path, "\xEF\xBB\xBFmarked"));
    EXPECT_EQ(ReadTextFile(path), "marked");
}

TEST(Files, MovesReplacesListsAndDeletes) {
    const test::TemporaryFolder folder;
    for (const char* name : {"b", "a", "c"}) ASSERT_TRUE(WriteTextFile(folder / name, name));
    ASSERT_TRUE(MakeFolder(folder / "sub/sub"));
    EXPECT_TRUE(MoveFile(folder / "c", folder / "a"));
    EXPECT_EQ(ReadTextFile(folder / "a"), "c");
    // The moved file took the place of "a", and the folder "sub" is not listed, so two names
    // remain.
    EXPECT_EQ(ListFiles(folder.Path()), (std::vector<std::string>{"a", "b"}));

    EXPECT_TRUE(DeleteFile(folder / "a"));
    EXPECT_FALSE(FileExists(folder / "a"));
    // Asked to delete a folder, it refuses a plain file and leaves it there.
    EXPECT_FALSE(DeleteFolder(folder / "b"));
    EXPECT_TRUE(FileExists(folder / "b"));
    EXPECT_TRUE(DeleteFolder(folder / "sub"));
    EXPECT_EQ(EntriesIn(folder.Path()), 1);
    EXPECT_GT(FreeSpace(folder.Path()).value_or(0), 0);
}

TEST(Files, AbsentThingsAreQuietAnswers) {
    const test::TemporaryFolder folder;
    const LogCapture log;
    const std::string absent = folder / "no/such";
    EXPECT_FALSE(FileExists(absent));
    EXPECT_FALSE(FolderExists(absent));
    EXPECT_FALSE(FileSize(absent));
    EXPECT_FALSE(ReadFile(absent));
    EXPECT_FALSE(MoveFile(absent, folder / "target"));
    // Deleting promises that the thing is gone afterwards, so an absent one counts as success,
    // whereas moving it fails.
    EXPECT_TRUE(DeleteFile(absent));
    EXPECT_TRUE(DeleteFolder(absent));
    EXPECT_TRUE(ListFiles(absent).empty());
    EXPECT_FALSE(FreeSpace(absent));
    EXPECT_TRUE(log.Lines().empty());
}

TEST(Files, WhatCannotBeWrittenIsLoggedAndLeavesNothing) {
    const test::TemporaryFolder folder;
    ASSERT_TRUE(WriteTextFile(folder / "file", "old"));
    ASSERT_TRUE(WriteTextFile(folder / "taken/inner", "old"));
    const LogCapture log;
    // Under a file, over a folder, with a name that is too long, where nobody may write.
    for (const std::string& path : {folder / "file/inner", folder / "taken", folder / std::string(300, 'n'),
                                    std::string("/proc/self/nothing")}) {
        // Counting from here on for each path shows that every failure logs exactly one error, not
        // several for one cause.
        const int before = log.Count(LogLevel::Error);
        EXPECT_FALSE(WriteTextFile(path, "new")) << path;
        EXPECT_EQ(log.Count(LogLevel::Error), before + 1) << path;
    }
    // Just "file" and "taken" may remain, with no half-made file beside them.
    EXPECT_EQ(EntriesIn(folder.Path()), 2);
}

TEST(Files, AFullDiskKeepsTheOldContent) {
    const test::TemporaryFolder folder;
    ASSERT_TRUE(WriteTextFile(folder / "file", "old"));
    const LogCapture log;
    // A limit on the size of files fails in the middle of a write, as a full disk does.
    rlimit before;
    getrlimit(RLIMIT_FSIZE, &before);
    // Going over the limit raises SIGXFSZ, which ends the process by default. Ignored, it lets the
    // write return an error instead, here after 100,000 of 300,000 bytes.
    const auto old_handler = std::signal(SIGXFSZ, SIG_IGN);
    rlimit tight = before;
    tight.rlim_cur = 100'000;
    setrlimit(RLIMIT_FSIZE, &tight);
    const bool written = WriteFile(folder / "file", Bytes(300'000));
    // The limit and the handler hold for the whole process, so both go back before any check can
    // end the test.
    setrlimit(RLIMIT_FSIZE, &before);
    std::signal(SIGXFSZ, old_handler);

    EXPECT_FALSE(written);
    EXPECT_EQ(ReadTextFile(folder / "file"), "old");
    EXPECT_EQ(EntriesIn(folder.Path()), 1);
}

// A text that shows whether it is whole: the number once more than its own worth of times.
std::string Version(int number) {
    const std::string word = std::to_string(number) + ' ';
    std::string text;
    // Version(3) is "3 " 61 times and Version(1000) is "1000 " once, so lengths rise and fall
    // between writes. Version(0) is "0 ", the same text that the readers below use for an absent
    // file.
    for (int i = 0; i <= number % 1000 * 20; ++i) text += word;
    return text;
}

TEST(Files, AKilledWriterLeavesTheOldOrTheNewContent) {
    const test::TemporaryFolder folder;
    const std::string path = folder / "file";
    int latest = 0;
    const auto write = [&] {
        // Has no end of its own and runs until it is killed. Starting above the last number seen
        // keeps the numbers growing from one writer to the next.
        for (int number = latest + 1;; ++number) WriteTextFile(path, Version(number));
    };
    const auto check = [&] {
        const std::string text = ReadTextFile(path).value_or("0 ");
        const int number = std::stoi(text);
        EXPECT_EQ(text, Version(number));
        EXPECT_GE(number, latest);
        // Each new writer clears away what the killed one left.
        EXPECT_LE(EntriesIn(folder.Path()), 3);
        // Tells whether this round got any further: with latest at 5 and 8 in the file, latest
        // becomes 8 and the answer is true.
        return std::exchange(latest, number) < number;
    };
    test::KillAtRandomMoments(100, write, check);
    // One write that is allowed to finish must also remove what the last killed writer left.
    ASSERT_TRUE(WriteTextFile(path, "end"));
    EXPECT_EQ(EntriesIn(folder.Path()), 1);
}

TEST(FilesThreads, OfSeveralWritersOneWins) {
    const test::TemporaryFolder folder;
    const std::string path = folder / "file";
    std::vector<std::thread> writers;
    for (int writer = 0; writer < 4; ++writer) {
        writers.emplace_back([&, writer] {
            // The writers use the numbers 0 to 49, 50 to 99, 100 to 149 and 150 to 199, so no two
            // ever write the same text.
            for (int i = 0; i < 50; ++i) EXPECT_TRUE(WriteTextFile(path, Version(writer * 50 + i)));
        });
    }
    for (int i = 0; i < 200; ++i) {
        // Reads while the writers are still busy. The leading number tells which text to expect,
        // so a piece of another version would fail the comparison.
        const std::string text = ReadTextFile(path).value_or("0 ");
        EXPECT_EQ(text, Version(std::stoi(text)));
    }
    // Entries can be counted only after all writers are done, as a running one may have its
    // unfinished file there.
    for (std::thread& writer : writers) writer.join();
    EXPECT_EQ(EntriesIn(folder.Path()), 1);
}

TEST(FilesUntrusted, OnlyPlainNamesBecomeFiles) {
    for (const std::string_view name : {"a", "LOGIN_DB", "..a", " ", "阵容 1", "a:b", ".hidden"}) {
        EXPECT_TRUE(IsPlainFileName(name)) << name;
    }
    // The view with the zero byte needs its length, or it would be just "a". A leading dot alone
    // is no reason to refuse, as ".hidden" above shows, but the last name here is refused.
    for (const std::string_view name :
         {std::string_view(""), std::string_view("."), std::string_view(".."), std::string_view("a/b"),
          std::string_view("../a"), std::string_view("a\\b"), std::string_view("a\0b", 3),
          std::string_view(".unfinished-1-1")}) {
        EXPECT_FALSE(IsPlainFileName(name)) << name;
    }
}

}  // namespace
}  // namespace engine
