#include "base/storage/save_queue.h"

#include <cstdlib>
#include <future>
#include <gtest/gtest.h>
#include <optional>
#include <thread>

#include "base/storage/file_system.h"
#include "engine/core/log.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"
#include "tests/support/temporary_folder.h"

namespace tolvi {
namespace {

class SaveQueueThreads : public testing::Test {
  protected:
    SaveQueueThreads() {
        static const test::TemporaryFolder folder;
        engine::SetPersistentFolder(folder.Path());
    }
    ~SaveQueueThreads() override { queue.Finish(); }

    SaveQueue& queue = SaveQueue::Instance();
    test::TemporaryFolder folder_;
};

TEST_F(SaveQueueThreads, TheLatestTextWins) {
    for (int i = 0; i < 200; ++i) {
        const std::string text = std::to_string(i);
        queue.SaveEncryptionDB("record", text);
        queue.SaveText(folder_ / "text", text);
        EXPECT_EQ(queue.ReadEncryptionDB("record"), text);
        EXPECT_EQ(queue.ReadText(folder_ / "text"), text);
    }
    EXPECT_TRUE(queue.Finish());
    EXPECT_EQ(FileSystem::ReadEncryptionDB("record"), "199");
    EXPECT_EQ(engine::ReadTextFile(folder_ / "text"), "199");
    EXPECT_EQ(queue.ReadText(folder_ / "text"), "199");
    EXPECT_EQ(queue.ReadText(folder_ / "other"), std::nullopt);
}

TEST_F(SaveQueueThreads, KeepsWhatTheDiskRefuses) {
    // A file in the place of the folder.
    ASSERT_TRUE(engine::WriteTextFile(folder_ / "shut", "x"));
    const std::string path = folder_ / "shut/text";
    const engine::LogCapture log;
    queue.SaveText(path, "mine");
    EXPECT_FALSE(queue.Finish());
    EXPECT_EQ(queue.ReadText(path), "mine");

    ASSERT_TRUE(engine::DeleteFile(folder_ / "shut"));
    EXPECT_TRUE(queue.Finish());
    EXPECT_EQ(engine::ReadTextFile(path), "mine");
}

TEST_F(SaveQueueThreads, WaitsForNobodyElsesWork) {
    std::promise<void> end;
    const std::shared_future<void> is_over = end.get_future().share();
    engine::WorkerPool& workers = engine::WorkerPool::Shared();
    for (int worker = 0; worker < workers.Threads(); ++worker) workers.Post([is_over] { is_over.wait(); });
    queue.SaveText(folder_ / "text", "mine");
    EXPECT_TRUE(queue.Finish());
    EXPECT_EQ(engine::ReadTextFile(folder_ / "text"), "mine");
    end.set_value();
}

TEST_F(SaveQueueThreads, ManyThreadsSave) {
    std::vector<std::thread> threads;
    for (int thread = 0; thread < 4; ++thread) {
        threads.emplace_back([&, name = folder_ / std::to_string(thread)] {
            for (int i = 0; i < 50; ++i) queue.SaveText(name, std::to_string(i));
            EXPECT_TRUE(queue.Finish());
            EXPECT_EQ(engine::ReadTextFile(name), "49");
        });
    }
    for (std::thread& thread : threads) thread.join();
}

TEST_F(SaveQueueThreads, RefusesWhatCannotBeARecord) {
    EXPECT_ANY_THROW(queue.SaveEncryptionDB("a/b", "text"));
    EXPECT_ANY_THROW(queue.SaveEncryptionDB("a", ""));
    EXPECT_TRUE(queue.Finish());
}

TEST(SaveQueueDeathTest, AProgramThatEndsHasWrittenAll) {
    GTEST_FLAG_SET(death_test_style, "threadsafe");
    // The other process begins this test anew, and finds the folder here.
    constexpr const char* name = "SAVE_QUEUE_FOLDER";
    std::optional<test::TemporaryFolder> folder;
    if (!std::getenv(name)) setenv(name, folder.emplace().Path().c_str(), true);
    constexpr int records = 64;
    const std::string text(10'000, 'x');
    const auto save_and_end = [&] {
        engine::SetPersistentFolder(std::getenv(name));
        for (int i = 0; i < records; ++i) {
            SaveQueue::Instance().SaveEncryptionDB(std::to_string(i), text);
        }
        std::exit(0);
    };
    EXPECT_EXIT(save_and_end(), testing::ExitedWithCode(0), "");
    unsetenv(name);
    engine::SetPersistentFolder(folder->Path());
    for (int i = 0; i < records; ++i) EXPECT_EQ(FileSystem::ReadEncryptionDB(std::to_string(i)), text) << i;
}

}  // namespace
}  // namespace tolvi
