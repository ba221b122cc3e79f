#pragma once

#include <any>
#include <cstdint>
#include <functional>
#include <list>
#include <map>
#include <memory>
#include <string>
#include <vector>

#include "base/event.h"
#include "base/singleton.h"
#include "engine/core/bytes.h"
#include "engine/core/callback.h"

namespace engine {
struct HttpReply;
}

namespace tolvi {

EVENT(EVENT_NETWORK_ERROR)  // a file doesn't come

// Loads files by address, a few at a time. Who asks for one that is on its way shares it. A relative address
// leads to the asset server, and its file stays on the device for the next time. Main thread only.
class AssetManager : public Singleton<AssetManager> {
  public:
    enum class FILE_TYPE : int32_t { IMAGE = 0, BUNDLE = 1, BYTES = 2, WWW = 3 };
    // BYTES come as engine::Bytes, WWW as the whole engine::HttpReply, a BUNDLE as the path of its file,
    // IMAGE as what its maker makes of it; nothing comes of a broken file.
    using CallBack = engine::Callback<void(const std::any& asset)>;
    using UpdateProgress = engine::Callback<void(float progress)>;  // 0 to 1
    using Maker = std::function<std::any(const engine::Bytes& file)>;

    // A file on its way.
    struct LoadProcessor {
        std::string url;
        float progress;  // 0 to 1
    };

    int32_t MAX_DOWNLOAD_THREAD = 5;  // files at a time

    // Bundles lie in a folder of their own, on the server and on the device.
    void Init(std::string asset_url, std::string bundle_url);
    // For those who know such files. It answers nothing for a broken one.
    void SetMaker(FILE_TYPE type, Maker maker) { makers_[type] = std::move(maker); }

    // The callback comes in a later frame. After six attempts "EVENT_NETWORK_ERROR" is raised instead.
    void Load(const std::string& url, CallBack callback, UpdateProgress progress = {});  // by its extension
    void Load(const std::string& url, FILE_TYPE file_type, CallBack callback, UpdateProgress progress = {});

    // Such a load tells its progress by GetLoadProcessor alone.
    void LoadWWW(const std::string& url, CallBack callback) {
        Load(url, FILE_TYPE::WWW, std::move(callback));
    }

    // Bundles can be read from their path on. AutoRelease only brings one onto the device.
    void LoadAssetBundle(const std::string& name, CallBack callback, UpdateProgress progress = {}) {
        Load(name, FILE_TYPE::BUNDLE, std::move(callback), std::move(progress));
    }
    void LoadAssetBundleAutoRelease(const std::string& name, CallBack callback, UpdateProgress progress = {});

    // In the order in which they started.
    std::vector<LoadProcessor> GetLoadProcessor() const;
    bool IsIdle() const { return waiting_.empty() && loading_.empty(); }
    int LoadingCount() const { return static_cast<int>(loading_.size()); }
    int WaitingCount() const { return static_cast<int>(waiting_.size()); }
    // Forgets all requests. None of their callbacks comes any more.
    void Clear();

  private:
    struct LoadAsset;

    void StartWaiting();
    void Start(const std::shared_ptr<LoadAsset>& asset);
    void End(const std::shared_ptr<LoadAsset>& asset, const engine::HttpReply& reply);
    void Deliver(const LoadAsset& asset, const engine::HttpReply& reply);
    std::any Make(const LoadAsset& asset, const engine::HttpReply& reply) const;

    std::string ASSET_URL_;
    std::string ASSET_BUNDLE_URL_;
    std::map<FILE_TYPE, Maker> makers_;
    std::list<std::shared_ptr<LoadAsset>> waiting_;
    std::list<std::shared_ptr<LoadAsset>> loading_;
};

}  // namespace tolvi
