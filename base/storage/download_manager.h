#pragma once

#include <atomic>
#include <cstdint>
#include <deque>
#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <unordered_map>
#include <unordered_set>
#include <vector>

#include "base/singleton.h"
#include "base/storage/downloaded_data.h"
#include "base/storage/file_cache_manager.h"
#include "engine/core/callback.h"
#include "engine/core/worker_pool.h"

namespace tolvi {

// Fetches files over http and https, or from a cache. Requests for an address that is on its way join it.
// Every CallBack is called exactly once, in the world of its caller; one that throws is logged.
class DownLoadManager : public Singleton<DownLoadManager> {
  public:
    // Gets the address as the caller wrote it.
    using CallBack = engine::Callback<void(const std::string& url, const DownloadedData& data)>;
    // Bytes so far, and of all, which is 0 while unknown. Called for whoever starts a download, not for those
    // who join it; where OtherThread is asked for, on the network's thread, which must not be held up.
    using Progress = engine::Callback<void(int64_t received, int64_t total)>;
    enum class Cache { Skip, Use };
    // Seconds without a byte after which a server counts as gone.
    static inline std::atomic<int> stall_timeout{60};
    // The main thread calls back in MainThreadUpdate; but at once, inside DownloadFiles, when it asks for a
    // file that is cached. The other threads are the manager's own.
    enum class CallBackOn { MainThread, OtherThread };

    // From any thread. Nothing is tried again: callers decide.
    void DownloadFiles(const std::string& url, Cache need_cache, CallBack call_back,
                       CallBackOn thread = CallBackOn::MainThread, Progress progress = {},
                       int32_t timeout_mins = default_timeout_mins);
    // The same with a cache of the caller's choice, which must outlive the download.
    void DownloadFiles(const std::string& url, IFileCacheManager& cache, CallBack call_back,
                       CallBackOn thread = CallBackOn::MainThread, Progress progress = {});

    // The main thread's pump.
    void MainThreadUpdate();

    // Its server has answered that there is no such file, when it was last asked.
    bool IsUnknown(const std::string& url);

    bool HasCache(const std::string& url) const { return cache_.HasCache(url); }
    void UpdateCache(const std::vector<std::string>& old_url, const std::vector<std::string>& new_url) {
        cache_.UpdateCache(old_url, new_url);
    }
    void ClearDownloadCache(const std::string& url) { cache_.ClearCache(url); }
    void ClearAllDownloadCache() { cache_.ClearAllCache(); }

    // Empty for a failed download. What is not UTF-8 becomes U+FFFD.
    static std::string DataAsText(const DownloadedData& data);
    // The content server scrambles the heads of some pictures. Answers the picture's file.
    static engine::Bytes UnscramblePicture(engine::ByteView data);

  private:
    static constexpr int32_t default_timeout_mins = 10;

    struct Caller {
        std::string url;
        IFileCacheManager* cache;  // null for none
        CallBack call_back;
        CallBackOn thread;
        Progress progress;
        int32_t timeout_mins;
        std::shared_ptr<engine::World> world;
    };
    struct ProgressReport;

    void Begin(Caller caller);
    void Answer(const Caller& caller);
    static DownloadedData FindCached(const Caller& caller);
    void Download(const Caller& caller);
    void NoteWhetherUnknown(const std::string& address, int status);
    void Finish(const std::string& address, const DownloadedData& data);
    std::vector<Caller> StoreFor(const std::string& address, const DownloadedData& data);
    void Deliver(const Caller& caller, const DownloadedData& data);
    void Report(const std::shared_ptr<ProgressReport>& report, int64_t received, int64_t total);
    void CallOnMainThread(std::function<void()> call);
    std::function<void()> TakeCall();
    static void Call(const Caller& caller, const DownloadedData& data);

    DefaultFileCacheManager cache_;
    std::mutex mutex_;                                                // never held during a callback
    std::unordered_map<std::string, std::vector<Caller>> downloads_;  // by absolute address
    std::unordered_set<std::string> unknown_;                         // likewise
    std::deque<std::function<void()>> sync_list_;                     // for the main thread
    engine::WorkerPool workers_{4};                                   // of its own: they wait for the disk
};

}  // namespace tolvi
