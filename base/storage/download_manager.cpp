#include "base/storage/download_manager.h"

#include <algorithm>
#include <atomic>
#include <optional>
#include <set>
#include <string_view>

#include "base/debug_logger.h"
#include "base/storage/storage_keys.h"
#include "engine/core/guard.h"
#include "engine/core/main_thread.h"
#include "engine/core/utf8.h"
#include "engine/io/http.h"

namespace tolvi {

using engine::HttpReply;

namespace {

void LogFailure(const std::string& address, const HttpReply& reply) {
    // The rest of an address may hold a token.
    const std::string place = engine::Concat(" : ", std::string_view(address).substr(0, address.find('?')));
    switch (reply.outcome) {
        case HttpReply::Outcome::Finished:
            DebugLogger::Log(engine::Concat(
                "Request finished Successfully, but the server sent an error. Status Code: ", reply.status,
                " Message: ", engine::RepairUtf8(engine::AsText(reply.body).substr(0, 200)), place));
            break;
        case HttpReply::Outcome::Failed:
            DebugLogger::LogError(engine::Concat("Request Finished with Error! ", reply.problem, place));
            break;
        case HttpReply::Outcome::Aborted:
            DebugLogger::LogWarning("Request Aborted!" + place);
            break;
        case HttpReply::Outcome::ConnectTimeout:
            DebugLogger::LogError("Connection Timed Out!" + place);
            break;
        case HttpReply::Outcome::Timeout:
            DebugLogger::LogError("Processing the request Timed Out!" + place);
            break;
    }
}

// The same for all ways to write it. What is no address stays, so that the reply says so.
std::string AddressOf(const std::string& url) {
    std::string address = engine::NormalizeUrl(url);
    return address.empty() ? url : address;
}

}  // namespace

// On its way to the main thread, which hears the latest state, not every step.
struct DownLoadManager::ProgressReport {
    explicit ProgressReport(const Caller& its_caller) : caller(its_caller) {}

    const Caller caller;
    std::atomic<int64_t> received{0};
    std::atomic<int64_t> total{0};
    std::atomic<bool> waits{false};

    void Tell() {
        waits = false;
        const engine::WorldScope world(caller.world);
        engine::Guard("progress of a download", [&] { caller.progress(received, total); });
    }
};

void DownLoadManager::DownloadFiles(const std::string& url, Cache need_cache, CallBack call_back,
                                    CallBackOn thread, Progress progress, int32_t timeout_mins) {
    Begin({url, need_cache == Cache::Use ? &cache_ : nullptr, std::move(call_back), thread,
           std::move(progress), timeout_mins, engine::World::Share()});
}

void DownLoadManager::DownloadFiles(const std::string& url, IFileCacheManager& cache, CallBack call_back,
                                    CallBackOn thread, Progress progress) {
    Begin({url, &cache, std::move(call_back), thread, std::move(progress), default_timeout_mins,
           engine::World::Share()});
}

void DownLoadManager::Begin(Caller caller) {
    if (caller.thread == CallBackOn::OtherThread) {
        workers_.Post([this, caller = std::move(caller)] { Answer(caller); });
    } else {
        Answer(caller);
    }
}

void DownLoadManager::Answer(const Caller& caller) {
    const DownloadedData data = FindCached(caller);
    if (!data) {
        Download(caller);
        return;
    }
    if (caller.thread == CallBackOn::MainThread && engine::MainThread::IsCurrent()) {
        Call(caller, data);
    } else {
        Deliver(caller, data);
    }
}

DownloadedData DownLoadManager::FindCached(const Caller& caller) {
    std::optional<engine::Bytes> cached;
    if (caller.cache) cached = caller.cache->GetCache(caller.url);
    return cached ? std::make_shared<const engine::Bytes>(std::move(*cached)) : nullptr;
}

void DownLoadManager::Download(const Caller& caller) {
    const std::string address = AddressOf(caller.url);
    {
        const std::lock_guard lock(mutex_);
        std::vector<Caller>& callers = downloads_[address];
        callers.push_back(caller);
        if (callers.size() > 1) return;
    }
    // An earlier download may have ended since the caller looked.
    if (const DownloadedData data = FindCached(caller)) {
        workers_.Post([this, address, data] { Finish(address, data); });
        return;
    }
    engine::HttpRequest request;
    request.url = address;
    request.timeout = 60.0 * caller.timeout_mins;
    request.stall_timeout = stall_timeout;
    request.reply_on = engine::HttpRequest::ReplyOn::NetworkThread;
    if (caller.progress) {
        request.progress = [this, report = std::make_shared<ProgressReport>(caller)](
                               int64_t received, int64_t total) { Report(report, received, total); };
    }
    request.done = [this, address](HttpReply reply) {
        NoteWhetherUnknown(address, reply.status);
        DownloadedData data;
        if (reply.Ok()) {
            data = std::make_shared<const engine::Bytes>(std::move(reply.body));
        } else {
            LogFailure(address, reply);
        }
        workers_.Post([this, address, data] { Finish(address, data); });
    };
    engine::HttpClient::Shared().Send(std::move(request));
}

void DownLoadManager::NoteWhetherUnknown(const std::string& address, int status) {
    const std::lock_guard lock(mutex_);
    if (status == 404 || status == 410) {
        unknown_.insert(address);
    } else {
        unknown_.erase(address);
    }
}

bool DownLoadManager::IsUnknown(const std::string& url) {
    const std::lock_guard lock(mutex_);
    return unknown_.contains(AddressOf(url));
}

void DownLoadManager::Finish(const std::string& address, const DownloadedData& data) {
    for (const Caller& caller : StoreFor(address, data)) Deliver(caller, data);
}

// Until the file is in all the caches that callers want it in, others may join; afterwards they find it
// there.
std::vector<DownLoadManager::Caller> DownLoadManager::StoreFor(const std::string& address,
                                                               const DownloadedData& data) {
    std::set<std::string> stored;
    std::unique_lock lock(mutex_);
    const std::vector<Caller>& callers = downloads_.at(address);
    for (size_t i = 0; data && i < callers.size(); ++i) {
        const std::string url = callers[i].url;
        IFileCacheManager* const cache = callers[i].cache;
        if (!cache || !stored.insert(cache->UrlToFilePath(url)).second) continue;
        lock.unlock();
        cache->CacheFile(url, *data);
        lock.lock();
    }
    return std::move(downloads_.extract(address).mapped());
}

void DownLoadManager::Deliver(const Caller& caller, const DownloadedData& data) {
    if (caller.thread == CallBackOn::OtherThread) {
        Call(caller, data);
        return;
    }
    CallOnMainThread([caller, data] { Call(caller, data); });
}

void DownLoadManager::Report(const std::shared_ptr<ProgressReport>& report, int64_t received, int64_t total) {
    report->received = received;
    report->total = total;
    if (report->caller.thread == CallBackOn::OtherThread) {
        report->Tell();
    } else if (!report->waits.exchange(true)) {
        CallOnMainThread([report] { report->Tell(); });
    }
}

void DownLoadManager::CallOnMainThread(std::function<void()> call) {
    const std::lock_guard lock(mutex_);
    sync_list_.push_back(std::move(call));
}

void DownLoadManager::Call(const Caller& caller, const DownloadedData& data) {
    const engine::WorldScope world(caller.world);
    engine::Guard("download callback", [&] {
        if (caller.call_back) caller.call_back(caller.url, data);
    });
}

void DownLoadManager::MainThreadUpdate() {
    while (const std::function<void()> next = TakeCall()) next();
}

std::function<void()> DownLoadManager::TakeCall() {
    const std::lock_guard lock(mutex_);
    if (sync_list_.empty()) return nullptr;
    std::function<void()> next = std::move(sync_list_.front());
    sync_list_.pop_front();
    return next;
}

std::string DownLoadManager::DataAsText(const DownloadedData& data) {
    return data ? engine::RepairUtf8(engine::AsText(*data)) : "";
}

engine::Bytes DownLoadManager::UnscramblePicture(engine::ByteView data) {
    constexpr size_t scrambled_size = 64;
    const std::string& key = StorageKeys::Current().picture_key;
    engine::Bytes picture(data.begin(), data.end());
    for (size_t i = 0; i < std::min(picture.size(), scrambled_size); ++i) {
        picture[i] ^= static_cast<uint8_t>(key[i % key.size()]);
    }
    return picture;
}

}  // namespace tolvi

INSTANCE(tolvi::DownLoadManager)
