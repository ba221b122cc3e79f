/*
 * Loads config tables and publishes each finished one through an atomic pointer, while the lock in
 * Read keeps two loads apart and readers go on without it.
 */
#include "base/storage/manifest_data.h"

#include "base/storage/download_manager.h"
#include "engine/core/guard.h"

namespace tolvi {

void ManifestFile::LoadBytesDataFromURL(const std::string& url, InitFinishCallBack init_finish_callback) {
    const auto loaded = [this, init_finish_callback](const std::string& url, const DownloadedData& file) {
        const bool success = file && Read(*file);
        if (file && !success) DownLoadManager::Instance().ClearDownloadCache(url);
        if (init_finish_callback) init_finish_callback(success, url);
    };
    DownLoadManager::Instance().DownloadFiles(url, DownLoadManager::Cache::Use, loaded,
                                              DownLoadManager::CallBackOn::OtherThread);
}

bool ManifestFile::Read(engine::ByteView file) {
    const std::lock_guard lock(loading_);
    return engine::Guard("config table", [&] {
        ByteBuf reader(file, ByteBuf::Content::Borrowed);
        Load(reader);
        // Not reached when Load throws, so a bad first file leaves it false.
        initialized_ = true;
    });
}

ManifestTables::ManifestTables(Make make) : make_(make) {
    Take(make_(nullptr));
}

void ManifestTables::Load(ByteBuf& file) {
    Take(make_(&file));
}

void ManifestTables::Take(std::shared_ptr<const void> table) {
    tables_.push_back(std::move(table));
    // The table has its owner in tables_ before its address is seen. The release pairs with the
    // acquire in Now, so a reader who gets the pointer sees the whole table.
    now_.store(tables_.back().get(), std::memory_order_release);
}

}  // namespace tolvi
