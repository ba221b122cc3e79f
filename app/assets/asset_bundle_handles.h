#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "config/records/downloads.h"
#include "engine/io/http.h"
#include "engine/scene/operation.h"

namespace game {

// Copies bundles that came with the client to where it reads them, once for each. The first failure ends it.
class AssetBundleUnzipHandle : public engine::Operation,
                               public std::enable_shared_from_this<AssetBundleUnzipHandle> {
  public:
    explicit AssetBundleUnzipHandle(const std::vector<std::string>& files);
    // Succeeds at once when all are there.
    void Start();

  private:
    void BeginRequest();
    void DownLoadFinish(const std::string& file, bool is_copied);

    std::deque<std::string> need_request_;
    size_t need_download_count_ = 0;
    size_t download_finish_count_ = 0;
    int running_ = 0;
};

// Fetches bundles from the content host. One that has failed four times ends it.
class AssetBundleDownloadHandle : public engine::Operation,
                                  public std::enable_shared_from_this<AssetBundleDownloadHandle> {
  public:
    AssetBundleDownloadHandle(std::string cdn_root_path, std::deque<AssetBundleVO> bundles);
    void Start() { BeginRequest(); }
    // Of finished bundles, and of those on their way.
    int64_t DownloadedBytes() const;
    // Gives up whatever is left. Nobody hears of it.
    void Clear();

  private:
    static constexpr int MAX_RETRY_PER_BUNDLE = 3;

    struct Running {
        AssetBundleVO bundle;
        engine::HttpClient::Handle request;
        int64_t received = 0;
    };

    void BeginRequest();
    void Request(const AssetBundleVO& bundle);
    void DownLoadFinish(const std::string& name, const engine::HttpReply& reply);

    std::string cdn_root_path_;
    std::deque<AssetBundleVO> need_request_;
    std::map<std::string, Running> running_;  // by name
    std::map<std::string, int> failures_;     // likewise
    int64_t downloaded_bytes_ = 0;
};

}  // namespace game
