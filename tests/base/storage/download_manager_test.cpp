/*
 * Downloads from a local test server and checks what callers are promised: one call each, on the
 * thread they chose and in the world they asked from. Requests for an address already under way
 * join that download and share its result. A cache request looks for a file first and fetches when
 * there is none, and failures leave no file behind. The last test works on the file cache
 * directly, without the manager. Callbacks may run on other threads, so tests count them in
 * atomics and pump the main thread while they wait.
 */
#include "base/storage/download_manager.h"

#include <atomic>
#include <chrono>
#include <filesystem>
#include <gtest/gtest.h>
#include <latch>
#include <map>

#include "base/storage/storage_keys.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "tests/base/storage/storage_fixture.h"

namespace tolvi {
namespace {

using namespace std::chrono_literals;
using Cache = DownLoadManager::Cache;
using CallBackOn = DownLoadManager::CallBackOn;

struct DownLoadManagerThreads : StorageFixture {
    // What one request brought, on the promised thread. "none" for a failure.
    std::string Fetch(const std::string& url, Cache cache = Cache::Skip,
                      CallBackOn thread = CallBackOn::MainThread) {
        std::atomic<int> calls = 0;
        std::string text;
        manager.DownloadFiles(
            url, cache,
            [&](const std::string& got, const DownloadedData& data) {
                EXPECT_EQ(got, url);
                EXPECT_EQ(engine::MainThread::IsCurrent(), thread == CallBackOn::MainThread);
                text = data ? DownLoadManager::DataAsText(data) : "none";
                // Comes after text is written. Fetch waits for this count before it reads text,
                // which makes the plain string fit for a callback on another thread.
                ++calls;
            },
            thread);
        EXPECT_TRUE(PumpUntil([&] { return calls > 0; }));
        // Gives a wrongly queued second call the chance to run before the count is compared with
        // one.
        manager.MainThreadUpdate();
        EXPECT_EQ(calls, 1);
        return text;
    }

    DownLoadManager& manager = DownLoadManager::Instance();
};

TEST_F(DownLoadManagerThreads, RequestsForOneAddressJoin) {
    constexpr int count = 50;
    for (const int status : {200, 500}) {
        const std::string path = "/file" + std::to_string(status);
        // The server's reply waits for this latch, and each caller counts it down after its
        // request is made. So the download cannot end before all 50 have asked, and a second
        // request to the server would mean that joining failed.
        std::latch asked(count);
        server.ServeWith(path, [&](const auto&) -> test::HttpServer::Reply {
            asked.wait();
            return {.status = status, .body = "content", .delay = 300ms};
        });

        std::array<std::atomic<int>, count> calls{};
        std::atomic<int> all = 0;
        std::vector<std::thread> callers;
        for (int i = 0; i < count; ++i) {
            callers.emplace_back([&, i] {
                // Mixes both choices among the callers: 3 uses the cache on the main thread, 4
                // skips it on another. The 17 callers whose number divides by three want the file
                // cached, which is enough for HasCache to be true after a 200 although the others
                // skip the cache.
                const CallBackOn thread = i % 2 ? CallBackOn::MainThread : CallBackOn::OtherThread;
                manager.DownloadFiles(
                    server.Url(path), i % 3 ? Cache::Skip : Cache::Use,
                    [&, i, thread](const std::string&, const DownloadedData& data) {
                        EXPECT_EQ(engine::MainThread::IsCurrent(), thread == CallBackOn::MainThread);
                        EXPECT_EQ(DownLoadManager::DataAsText(data), status == 200 ? "content" : "");
                        ++calls[i];
                        ++all;
                        // Whoever fails harms nobody else.
                        throw std::runtime_error("broken callback");
                    },
                    thread);
                asked.count_down();
            });
        }
        engine::LogCapture log;
        for (std::thread& caller : callers) caller.join();
        EXPECT_TRUE(PumpUntil([&] { return all >= count; }));
        // A separate count for each caller shows what the sum cannot: one caller called twice and
        // another left out would also add up to 50.
        for (const std::atomic<int>& times : calls) EXPECT_EQ(times, 1);
        EXPECT_EQ(server.RequestsFor(path), 1);
        EXPECT_EQ(manager.HasCache(server.Url(path)), status == 200);
    }
}

TEST_F(DownLoadManagerThreads, ProgressGoesToWhoeverStartedADownload) {
    for (const CallBackOn thread : {CallBackOn::MainThread, CallBackOn::OtherThread}) {
        const std::string path = thread == CallBackOn::MainThread ? "/main" : "/other";
        // Five pieces of 1,000 bytes with pauses between them give progress more than one step to
        // tell. The delay before them leaves the second request time to join.
        server.Serve(path, {.body = std::string(5'000, 'x'), .delay = 100ms, .piece = 1'000, .pause = 20ms});
        std::atomic<int64_t> latest = 0;
        std::atomic<int> steps = 0;
        std::atomic<int> joined_steps = 0;
        std::atomic<int> calls = 0;
        const auto end = [&](const std::string&, const DownloadedData& data) {
            EXPECT_EQ(data->size(), 5'000u);
            // The step that reports the full size has to arrive before the final callback.
            EXPECT_EQ(latest, 5'000);
            ++calls;
        };
        const auto note = [&](int64_t received, int64_t total) {
            EXPECT_EQ(engine::MainThread::IsCurrent(), thread == CallBackOn::MainThread);
            // Steps must not go backwards, even when they are told on another thread.
            EXPECT_GE(received, latest);
            // Before the first byte the total may still be unknown, so it is checked once
            // something has arrived.
            EXPECT_TRUE(received == 0 || total == 5'000);
            latest = received;
            ++steps;
        };
        manager.DownloadFiles(server.Url(path), Cache::Skip, end, thread, note, 1);
        // The second request is made after the server has seen the first, so it joins a running
        // download and its own progress callback stays silent.
        EXPECT_TRUE(PumpUntil([&] { return server.RequestsFor(path) == 1; }));
        manager.DownloadFiles(server.Url(path), Cache::Skip, end, thread,
                              [&](int64_t, int64_t) { ++joined_steps; });
        EXPECT_TRUE(PumpUntil([&] { return calls == 2; }));
        EXPECT_GT(steps, 1);
        EXPECT_EQ(joined_steps, 0);
    }
}

TEST_F(DownLoadManagerThreads, CachedFilesNeedNoServer) {
    server.Serve("/file", {.body = "content"});
    EXPECT_EQ(Fetch(server.Url("/file")), "content");
    EXPECT_FALSE(manager.HasCache(server.Url("/file")));
    EXPECT_EQ(Fetch(server.Url("/file"), Cache::Use), "content");
    server.SetDown(true);
    // The file is in the cache by now, but Skip doesn't read it: with the server down this fails,
    // while the next line succeeds from the file.
    EXPECT_EQ(Fetch(server.Url("/file")), "none");
    EXPECT_EQ(Fetch(server.Url("/file"), Cache::Use, CallBackOn::OtherThread), "content");

    // The main thread has it before the call returns.
    std::string text;
    manager.DownloadFiles(
        server.Url("/file"), Cache::Use,
        [&](const std::string&, const DownloadedData& data) { text = DownLoadManager::DataAsText(data); });
    EXPECT_EQ(text, "content");

    // What cannot be read counts as not cached, and gives way.
    const std::string path = DefaultFileCacheManager().UrlToFilePath(server.Url("/file"));
    engine::DeleteFile(path);
    // A folder in the file's place exists but can't be read as a file. With the server back, the
    // download has to replace it with a real file.
    engine::MakeFolder(path);
    server.SetDown(false);
    EXPECT_EQ(Fetch(server.Url("/file"), Cache::Use, CallBackOn::OtherThread), "content");
    EXPECT_EQ(engine::ReadTextFile(path), "content");
}

// Its file arrives just after the first look.
struct LateCache : IFileCacheManager {
    LateCache() : IFileCacheManager("late") {}
    std::string UrlToFilePath(const std::string&) const override {
        // The first look is sent to a path where nothing lies, each later one to the file that the
        // test wrote beforehand. To the manager it seems as if the file had been stored between
        // two looks.
        return CacheFolider() + (looks++ == 0 ? "missing" : "file");
    }
    // Mutable because UrlToFilePath is const, and atomic because looks may come from different
    // threads.
    mutable std::atomic<int> looks = 0;
};

TEST_F(DownLoadManagerThreads, AFileThatHasJustArrivedIsNotFetchedAgain) {
    for (const CallBackOn thread : {CallBackOn::MainThread, CallBackOn::OtherThread}) {
        // Made anew for each round, since the count of looks has to start at zero.
        LateCache cache;
        engine::WriteTextFile(cache.CacheFolider() + "file", "content");
        std::atomic<int> calls = 0;
        manager.DownloadFiles(
            server.Url("/file"), cache,
            [&](const std::string&, const DownloadedData& data) {
                EXPECT_EQ(engine::MainThread::IsCurrent(), thread == CallBackOn::MainThread);
                EXPECT_EQ(DownLoadManager::DataAsText(data), "content");
                ++calls;
            },
            thread);
        EXPECT_TRUE(PumpUntil([&] { return calls == 1; }));
    }
    // The content came from the second look, without a single request.
    EXPECT_EQ(server.RequestsFor("/file"), 0);
}

TEST_F(DownLoadManagerThreads, FailuresAreToldAndNeverCached) {
    server.Serve("/unchanged", {.status = 304});
    // Ends after half of the 10,000 bytes, so a partial body has to count as a failure.
    server.Serve("/cut", {.body = std::string(10'000, 'x'), .cut_after = 5'000});
    // This server is destroyed at the end of the statement, which leaves an address where nobody
    // listens.
    const std::string closed = test::HttpServer().Url("/");
    for (const std::string& url :
         {server.Url("/missing"), server.Url("/unchanged"), server.Url("/cut"), closed,
          std::string("file:///etc/passwd"), std::string("no address"), std::string()}) {
        engine::LogCapture log;
        EXPECT_EQ(Fetch(url, Cache::Use), "none") << url;
        EXPECT_EQ(Fetch(url, Cache::Use, CallBackOn::OtherThread), "none") << url;
        EXPECT_FALSE(manager.HasCache(url)) << url;
        // One line for each of the two fetches: a failure is logged once, and the second fetch
        // tries again instead of remembering the first.
        EXPECT_EQ(log.Lines().size(), 2u) << url;
    }
}

TEST_F(DownLoadManagerThreads, CallersOfAScrambledPictureBothGetIt) {
    StorageKeys::Set({.picture_key = "8 bytes!"});
    std::string picture;
    for (int i = 0; i < 100; ++i) picture += static_cast<char>(i * 7);
    std::string scrambled = picture;
    // The first 64 bytes are combined with the key by XOR, the key starting over after 8: byte 9
    // meets key byte 1. The other 36 of the 100 bytes stay as they are.
    for (size_t i = 0; i < 64; ++i) scrambled[i] ^= "8 bytes!"[i % 8];
    server.Serve("/picture", {.body = scrambled, .delay = 100ms});

    std::vector<std::string> pictures;
    for (int i = 0; i < 2; ++i) {
        manager.DownloadFiles(server.Url("/picture"), Cache::Skip,
                              [&](const std::string&, const DownloadedData& data) {
                                  // Both callers get the same downloaded data, so the result must
                                  // be a separate copy. XOR undoes itself: if the shared bytes
                                  // were changed in place, the second caller would scramble them
                                  // again.
                                  const engine::Bytes file = DownLoadManager::UnscramblePicture(*data);
                                  pictures.emplace_back(engine::AsText(file));
                              });
    }
    EXPECT_TRUE(PumpUntil([&] { return pictures.size() == 2; }));
    EXPECT_EQ(pictures, std::vector(2, picture));
    EXPECT_EQ(server.RequestsFor("/picture"), 1);
    // Shorter than the 64 scrambled bytes, so the work has to stop at the end of the data.
    EXPECT_EQ(DownLoadManager::UnscramblePicture(engine::AsBytes("short")).size(), 5u);
    StorageKeys::Set({});
}

TEST_F(DownLoadManagerThreads, CallersAreCalledInTheirWorlds) {
    server.Serve("/file", {.body = "content", .delay = 100ms});
    // The null entry stands for a caller outside any world, who must be called back without one
    // too.
    const std::shared_ptr<engine::World> worlds[] = {nullptr, std::make_shared<engine::World>(),
                                                     std::make_shared<engine::World>()};
    std::atomic<int> calls = 0;
    for (const CallBackOn thread : {CallBackOn::MainThread, CallBackOn::OtherThread}) {
        for (const std::shared_ptr<engine::World>& world : worlds) {
            const engine::WorldScope scope(world);
            manager.DownloadFiles(
                server.Url("/file"), Cache::Skip,
                [&, expected = world.get()](const std::string&, const DownloadedData&) {
                    EXPECT_EQ(engine::World::Current(), expected);
                    ++calls;
                },
                thread);
        }
    }
    EXPECT_TRUE(PumpUntil([&] { return calls == 6; }));
}

TEST_F(DownLoadManagerThreads, CachedFilesFollowTheirAddresses) {
    DefaultFileCacheManager cache;
    cache.CacheFile("old 1", engine::AsBytes("1"));
    cache.CacheFile("old 2", engine::AsBytes("2"));
    cache.CacheFile("taken", engine::AsBytes("3"));
    engine::LogCapture log;
    // Addresses are paired by position. "old 1" moves to "new 1". "old 2" stays where it is,
    // because "taken" already has a file, and that is the one error. "missing" has nothing to
    // move, and "same" keeps its address.
    cache.UpdateCache({"old 1", "old 2", "missing", "same"}, {"new 1", "taken", "new 3", "same"});
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 1);
    const std::map<std::string, bool> expected = {{"old 1", false}, {"new 1", true},  {"old 2", true},
                                                  {"taken", true},  {"new 3", false}, {"same", false}};
    for (const auto& [url, cached] : expected) EXPECT_EQ(cache.HasCache(url), cached) << url;
    EXPECT_EQ(engine::AsText(cache.GetCache("taken").value()), "3");
    // The lists differ in length: "new 1" moves to "newer", and "taken", without a partner, stays.
    cache.UpdateCache({"new 1", "taken"}, {"newer"});
    EXPECT_TRUE(cache.HasCache("newer"));
    EXPECT_TRUE(cache.HasCache("taken"));

    // A folder among the files, which trimming and clearing have to cope with.
    engine::MakeFolder(cache.CacheFolider() + "folder");
    namespace fs = std::filesystem;
    const std::string oldest = cache.UrlToFilePath("newer");
    // Set back by an hour because files written this quickly could have equal times, and then the
    // oldest would be uncertain.
    fs::last_write_time(oldest, fs::last_write_time(oldest) - std::chrono::hours(1));
    // The limit is in bytes: "newer", "old 2" and "taken" make 3, so removing the oldest brings
    // the sum down to 2.
    cache.KeepLatest(2);  // of three files with a byte each
    EXPECT_FALSE(cache.HasCache("newer"));
    EXPECT_TRUE(cache.HasCache("taken"));
    cache.ClearAllCache();
    EXPECT_FALSE(cache.HasCache("taken"));
    // True because clearing left the folder itself in place. The next call then has to manage
    // without it.
    EXPECT_TRUE(engine::DeleteFolder(cache.CacheFolider()));
    cache.ClearAllCache();
    // Written again where the folder is gone.
    cache.CacheFile("new", engine::AsBytes("4"));
    EXPECT_TRUE(cache.HasCache("new"));
}

}  // namespace
}  // namespace tolvi
