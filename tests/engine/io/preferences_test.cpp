#include "engine/io/preferences.h"

#include <gtest/gtest.h>

#include "engine/core/log.h"
#include "engine/io/files.h"
#include "tests/support/killed_process.h"
#include "tests/support/temporary_folder.h"

namespace engine {
namespace {

TEST(Preferences, SurviveARestartWithTheirTypes) {
    const test::TemporaryFolder folder;
    const std::string path = folder / "new/preferences.json";
    {
        Preferences preferences(path);
        preferences.SetInt("812fps_key", -7);
        preferences.SetFloat("volume", 0.8f);
        preferences.SetFloat("whole", 1);
        preferences.SetText("名\n\"", "字\t");
        preferences.SetInt("deleted", 1);
        preferences.Delete("deleted");
        preferences.Delete("absent");
    }
    Preferences preferences(path);
    EXPECT_EQ(preferences.GetInt("812fps_key"), -7);
    EXPECT_EQ(preferences.GetFloat("volume"), 0.8f);
    EXPECT_EQ(preferences.GetFloat("whole"), 1);
    EXPECT_EQ(preferences.GetText("名\n\""), "字\t");
    EXPECT_FALSE(preferences.Has("deleted"));
    // Another type is no value.
    EXPECT_EQ(preferences.GetInt("whole", 5), 5);
    EXPECT_EQ(preferences.GetFloat("812fps_key", 0.5f), 0.5f);
    EXPECT_EQ(preferences.GetText("absent", "default"), "default");

    preferences.DeleteAll();
    EXPECT_TRUE(preferences.Flush());
    EXPECT_FALSE(Preferences(path).Has("volume"));
}

TEST(Preferences, TwoClientsKeepEachOthersChanges) {
    const test::TemporaryFolder folder;
    const std::string path = folder / "preferences.json";
    for (const char* key : {"volume", "chat", "old"}) Preferences(path).SetInt(key, 1);
    Preferences first(path), second(path);
    first.SetInt("volume", 2);
    first.Delete("old");
    EXPECT_TRUE(first.Flush());
    second.SetInt("chat", 3);
    EXPECT_TRUE(second.Flush());
    const Preferences next(path);
    EXPECT_EQ(next.GetInt("volume"), 2);
    EXPECT_EQ(next.GetInt("chat"), 3);
    EXPECT_FALSE(next.Has("old"));
}

TEST(Preferences, TwoClientsThatSaveAtOnceLoseNothing) {
    const test::TemporaryFolder folder;
    const std::string path = folder / "preferences.json";
    constexpr int changes = 100;
    const auto play = [&](const std::string& name) {
        Preferences preferences(path);
        for (int i = 1; i <= changes; ++i) {
            preferences.SetInt(name + std::to_string(i), i);
            EXPECT_TRUE(preferences.Flush());
        }
    };
    std::thread first(play, "first"), second(play, "second");
    first.join();
    second.join();
    const Preferences next(path);
    for (int i = 1; i <= changes; ++i) {
        EXPECT_EQ(next.GetInt("first" + std::to_string(i)), i);
        EXPECT_EQ(next.GetInt("second" + std::to_string(i)), i);
    }
}

TEST(PreferencesUntrusted, DamagedFilesArePutAside) {
    const test::TemporaryFolder folder;
    const std::string path = folder / "preferences.json";
    const std::string aside = path + ".damaged";
    for (const char* text : {"", "{\"a\": 1", "[1]", "\x01\x02", "[[[[[[[["}) {
        ASSERT_TRUE(WriteTextFile(path, text));
        const LogCapture log;
        Preferences preferences(path);
        EXPECT_EQ(log.Count(LogLevel::Error), 1) << text;
        EXPECT_EQ(ReadTextFile(aside), text);
        ASSERT_TRUE(DeleteFile(aside));
        preferences.SetInt("a", 2);
        EXPECT_TRUE(preferences.Flush());
        EXPECT_EQ(Preferences(path).GetInt("a"), 2);
    }
    // Strange entries do not cost the others.
    ASSERT_TRUE(
        WriteTextFile(path, R"({"big": 4294967296, "null": null, "list": [1], "bool": true, "a": 3})"));
    Preferences preferences(path);
    EXPECT_FALSE(preferences.Has("big") || preferences.Has("null") || preferences.Has("list"));
    EXPECT_EQ(preferences.GetInt("a"), 3);
}

TEST(Preferences, AKilledProcessLeavesAllOrNothingOfAChange) {
    const test::TemporaryFolder folder;
    const std::string path = folder / "preferences.json";
    int latest = 0;
    const auto text_of = [](int number) {
        return std::to_string(number) + std::string(static_cast<size_t>(number % 5000), 'x');
    };
    const auto change = [&] {
        Preferences preferences(path);
        for (int number = latest + 1;; ++number) {
            preferences.SetText("text", text_of(number));
            preferences.Flush();
        }
    };
    const auto check = [&] {
        const Preferences preferences(path);
        const std::string text = preferences.GetText("text", "0");
        const int number = std::stoi(text);
        EXPECT_GE(number, latest);
        EXPECT_EQ(text, text_of(number));
        return std::exchange(latest, number) < number;
    };
    test::KillAtRandomMoments(70, change, check);
    EXPECT_EQ(ListFiles(folder.Path()), std::vector<std::string>{"preferences.json"});
}

TEST(PreferencesThreads, AnotherThreadWritesEachChange) {
    const test::TemporaryFolder folder;
    const std::string path = folder / "preferences.json";
    Preferences preferences(path);
    std::vector<std::thread> writers;
    for (int writer = 0; writer < 4; ++writer) {
        writers.emplace_back([&, writer] {
            for (int i = 0; i <= 100; ++i) preferences.SetInt(std::to_string(writer), i);
        });
    }
    for (std::thread& writer : writers) writer.join();
    const auto saved = [&] {
        const Preferences read(path);
        return read.GetInt("0") + read.GetInt("1") + read.GetInt("2") + read.GetInt("3");
    };
    // The file is written soon, without anybody asking again.
    for (int i = 0; i < 1000 && saved() < 400; ++i)
        std::this_thread::sleep_for(std::chrono::milliseconds(10));
    EXPECT_EQ(saved(), 400);
}

TEST(Preferences, AFailedWriteIsToldAndTriedAgain) {
    const test::TemporaryFolder folder;
    const LogCapture log;
    ASSERT_TRUE(WriteTextFile(folder / "taken", "file"));
    Preferences preferences(folder / "taken/preferences.json");
    preferences.SetInt("a", 1);
    EXPECT_FALSE(preferences.Flush());
    EXPECT_GT(log.Count(LogLevel::Error), 0);
    ASSERT_TRUE(DeleteFile(folder / "taken"));
    EXPECT_TRUE(preferences.Flush());
    EXPECT_EQ(Preferences(folder / "taken/preferences.json").GetInt("a"), 1);
}

}  // namespace
}  // namespace engine
