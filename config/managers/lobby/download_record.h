#pragma once

#include <functional>
#include <memory>
#include <string>

#include "base/serialization/byte_buf.h"
#include "base/storage/download_manager.h"
#include "engine/core/guard.h"

namespace game {

// Fetches a file that holds one record, or takes it from the cache, and hands it over on another thread: null
// when there is none. A file that cannot be read leaves the cache, so that the next try fetches it again.
template <class Record>
void DownloadRecord(const std::string& url, std::function<void(std::shared_ptr<const Record>)> done) {
    const auto read = [done = std::move(done)](const std::string& url, const tolvi::DownloadedData& file) {
        std::shared_ptr<const Record> record;
        const auto parse = [&] {
            tolvi::ByteBuf reader(*file, tolvi::ByteBuf::Content::Borrowed);
            auto made = std::make_shared<Record>();
            made->read(reader);
            record = std::move(made);
        };
        if (file && !engine::Guard("downloaded record", parse)) {
            tolvi::DownLoadManager::Instance().ClearDownloadCache(url);
        }
        done(std::move(record));
    };
    tolvi::DownLoadManager::Instance().DownloadFiles(url, tolvi::DownLoadManager::Cache::Use, read,
                                                     tolvi::DownLoadManager::CallBackOn::OtherThread);
}

}  // namespace game
