#pragma once

#include <chrono>
#include <gtest/gtest.h>
#include <thread>

#include "base/storage/download_manager.h"
#include "engine/core/main_thread.h"
#include "engine/io/files.h"
#include "tests/support/http_server.h"
#include "tests/support/temporary_folder.h"

namespace tolvi {

// This thread is the main thread. Files lie in a folder of this process, and nothing is cached.
struct StorageFixture : testing::Test {
    StorageFixture() {
        static const test::TemporaryFolder folder;
        engine::SetPersistentFolder(folder.Path());
        engine::MainThread::Claim();
        DownLoadManager::Instance().ClearAllDownloadCache();
    }
    ~StorageFixture() override { engine::MainThread::Clear(); }

    // The frame loop of these tests: pumps until something is true, or for a while at most.
    template <class Condition>
    static bool PumpUntil(Condition condition) {
        const auto end = std::chrono::steady_clock::now() + std::chrono::seconds(30);
        while (!condition()) {
            if (std::chrono::steady_clock::now() > end) return false;
            DownLoadManager::Instance().MainThreadUpdate();
            std::this_thread::sleep_for(std::chrono::microseconds(200));
        }
        return true;
    }

    test::HttpServer server;
};

}  // namespace tolvi
