#include "app/assets/asset_bundle_handles.h"

#include <fstream>
#include <utility>

#include "app/assets/bundle_cache.h"
#include "engine/core/log.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/core/worker_pool.h"
#include "engine/io/files.h"
#include "engine/io/new_file.h"

namespace game {

namespace {

constexpr size_t most_requests = 5;  // at the same time, for each handle

// The whole file or nothing.
bool CopyBundle(const std::string& from, const std::string& to) {
    std::ifstream source(from, std::ios::binary);
    engine::NewFile copy(to);
    engine::Bytes piece(size_t{1} << 20);
    while (source.read(reinterpret_cast<char*>(piece.data()), std::ssize(piece)) || source.gcount() > 0) {
        if (!copy.Append(engine::ByteView(piece).first(static_cast<size_t>(source.gcount())))) return false;
    }
    return source.eof() && copy.Commit();
}

bool IsRemote(std::string_view name) {
    return name.starts_with("http://") || name.starts_with("https://");
}

}  // namespace

// ---- those that came with the client

AssetBundleUnzipHandle::AssetBundleUnzipHandle(const std::vector<std::string>& files) {
    for (const std::string& file : files) {
        if (!HashAssetCache(file)) need_request_.push_back(file);
    }
    need_download_count_ = need_request_.size();
}

void AssetBundleUnzipHandle::Start() {
    if (need_download_count_ == 0) return Succeed();
    BeginRequest();
}

void AssetBundleUnzipHandle::BeginRequest() {
    while (running_ < static_cast<int>(most_requests) && !need_request_.empty()) {
        std::string file = std::move(need_request_.front());
        need_request_.pop_front();
        ++running_;
        engine::WorkerPool::Shared().Post([self = shared_from_this(), file = std::move(file)]() mutable {
            const bool is_copied = CopyBundle(file, GetEncryptedAssetLocalPath(file));
            // Moved on, so that the main thread is the one to let go of the handle.
            engine::MainThread::Post([self = std::move(self), file = std::move(file), is_copied] {
                self->DownLoadFinish(file, is_copied);
            });
        });
    }
}

void AssetBundleUnzipHandle::DownLoadFinish(const std::string& file, bool is_copied) {
    if (Done()) return;
    --running_;
    if (!is_copied) {
        engine::LogError("cannot unpack ", file);
        need_request_.clear();
        return Fail("cannot unpack " + file);
    }
    SetProgress(static_cast<float>(++download_finish_count_) / static_cast<float>(need_download_count_));
    if (download_finish_count_ == need_download_count_) return Succeed();
    BeginRequest();
}

// ---- those of the content host

AssetBundleDownloadHandle::AssetBundleDownloadHandle(std::string cdn_root_path,
                                                     std::deque<AssetBundleVO> bundles)
    : cdn_root_path_(std::move(cdn_root_path)), need_request_(std::move(bundles)) {}

void AssetBundleDownloadHandle::BeginRequest() {
    while (running_.size() < most_requests && !need_request_.empty()) {
        const AssetBundleVO bundle = std::move(need_request_.front());
        need_request_.pop_front();
        Request(bundle);
    }
    if (running_.empty()) Succeed();
}

void AssetBundleDownloadHandle::Request(const AssetBundleVO& bundle) {
    const std::string file = bundle.name.substr(bundle.name.find_last_of("/\\") + 1);
    const std::weak_ptr<AssetBundleDownloadHandle> weak = weak_from_this();
    Running& running = running_[bundle.name] = {.bundle = bundle, .request = {}};
    running.request = engine::HttpClient::Shared().Send({
        .url = IsRemote(bundle.name) ? bundle.name
                                     : engine::Concat(cdn_root_path_, "/", engine::UrlEncode(file)),
        .save_as = GetEncryptedAssetLocalPath(bundle.name),
        .timeout = 1800,
        .most_bytes = bundle.size,
        .most_redirects = 5,
        .progress =
            [weak, name = bundle.name](int64_t received, int64_t) {
                const auto self = weak.lock();
                if (!self) return;
                const auto found = self->running_.find(name);
                if (found != self->running_.end()) found->second.received = received;
            },
        .done =
            [weak, name = bundle.name](const engine::HttpReply& reply) {
                if (const auto self = weak.lock()) self->DownLoadFinish(name, reply);
            },
    });
}

void AssetBundleDownloadHandle::DownLoadFinish(const std::string& name, const engine::HttpReply& reply) {
    const auto finished = running_.extract(name);
    if (finished.empty()) return;  // given up
    const AssetBundleVO& bundle = finished.mapped().bundle;
    if (reply.Ok() && HashAssetCache(name, bundle.size)) {
        downloaded_bytes_ += bundle.size;
        return BeginRequest();
    }
    // Another length than the catalogue's: the next start would take it for missing anyway.
    if (reply.Ok()) engine::DeleteFile(GetEncryptedAssetLocalPath(name));
    if (++failures_[name] <= MAX_RETRY_PER_BUNDLE) {
        need_request_.push_back(bundle);
        return BeginRequest();
    }
    engine::LogError("cannot download the bundle ", name, ": ", reply.status, " ", reply.problem);
    Clear();
    Fail("cannot download " + name);
}

int64_t AssetBundleDownloadHandle::DownloadedBytes() const {
    int64_t bytes = downloaded_bytes_;
    for (const auto& [name, running] : running_) bytes += running.received;
    return bytes;
}

void AssetBundleDownloadHandle::Clear() {
    need_request_.clear();
    for (auto& [name, running] : std::exchange(running_, {})) running.request.Abort();
}

}  // namespace game
