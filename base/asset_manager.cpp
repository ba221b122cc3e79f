#include "base/asset_manager.h"

#include <algorithm>
#include <optional>

#include "base/storage/file_cache_manager.h"
#include "engine/core/error.h"
#include "engine/core/guard.h"
#include "engine/core/main_thread.h"
#include "engine/core/text.h"
#include "engine/io/files.h"
#include "engine/io/http.h"

namespace tolvi {

struct AssetManager::LoadAsset {
    struct LoadAssetCallBackVO {
        CallBack callback;
        UpdateProgress progress;
    };

    std::string url;
    FILE_TYPE type;
    std::vector<LoadAssetCallBackVO> callers{};
    int retries_left = 5;
    std::string kept_as{};  // the file on the device, for a relative address
    float progress = 0;

    void TellProgress(int64_t received, int64_t total) {
        progress = total > 0 ? static_cast<float>(received) / static_cast<float>(total) : 0;
        if (type == FILE_TYPE::WWW) return;
        for (const LoadAssetCallBackVO& caller : std::vector(callers)) {
            if (caller.progress) engine::Guard("progress of an asset", [&] { caller.progress(progress); });
        }
    }
    // Puts the file on the device into a reply. One that cannot be read is a failure.
    engine::HttpReply WithKeptFile(engine::HttpReply reply) const {
        std::optional<engine::Bytes> file = engine::ReadFile(kept_as);
        if (!file) return {};
        reply.body = std::move(*file);
        return reply;
    }
};

void AssetManager::Init(std::string asset_url, std::string bundle_url) {
    ASSET_URL_ = std::move(asset_url);
    ASSET_BUNDLE_URL_ = std::move(bundle_url);
}

void AssetManager::Load(const std::string& url, CallBack callback, UpdateProgress progress) {
    FILE_TYPE type = FILE_TYPE::BYTES;
    if (url.ends_with(".assetbundle")) type = FILE_TYPE::BUNDLE;
    for (const std::string_view extension : {".jpg", ".png", ".tga"}) {
        if (url.ends_with(extension)) type = FILE_TYPE::IMAGE;
    }
    Load(url, type, std::move(callback), std::move(progress));
}

void AssetManager::Load(const std::string& url, FILE_TYPE file_type, CallBack callback,
                        UpdateProgress progress) {
    if (!url.starts_with("http") && engine::Concat('/', url, '/').find("/../") != std::string::npos) {
        engine::Throw(engine::ErrorKind::Argument, "an asset outside of its folder: " + url);
    }
    const auto is_it = [&](const std::shared_ptr<LoadAsset>& asset) { return asset->url == url; };
    for (const auto* list : {&waiting_, &loading_}) {
        const auto found = std::find_if(list->begin(), list->end(), is_it);
        if (found == list->end()) continue;
        (*found)->callers.push_back({std::move(callback), std::move(progress)});
        return;
    }
    waiting_.push_back(std::make_shared<LoadAsset>(LoadAsset{url, file_type}));
    waiting_.back()->callers.push_back({std::move(callback), std::move(progress)});
    StartWaiting();
}

void AssetManager::LoadAssetBundleAutoRelease(const std::string& name, CallBack callback,
                                              UpdateProgress progress) {
    const auto without_it = [callback = std::move(callback)](const std::any&) {
        if (callback) callback({});
    };
    Load(name, FILE_TYPE::BUNDLE, without_it, std::move(progress));
}

void AssetManager::StartWaiting() {
    while (!waiting_.empty() && LoadingCount() < MAX_DOWNLOAD_THREAD) {
        loading_.splice(loading_.end(), waiting_, waiting_.begin());
        Start(loading_.back());
    }
}

void AssetManager::Start(const std::shared_ptr<LoadAsset>& asset) {
    engine::HttpRequest request;
    request.url = asset->url;
    if (!asset->url.starts_with("http")) {
        const bool in_bundle_folder =
            asset->type == FILE_TYPE::BUNDLE && !asset->url.starts_with(ASSET_BUNDLE_URL_);
        const std::string path = (in_bundle_folder ? ASSET_BUNDLE_URL_ : "") + asset->url;
        asset->kept_as = engine::Concat(engine::PersistentFolder(), '/', path);
        request.url = ASSET_URL_ + path;
    } else if (asset->type == FILE_TYPE::BUNDLE) {
        // One from elsewhere needs a file, too, but is fetched anew each time.
        asset->kept_as = DefaultFileCacheManager().UrlToFilePath(asset->url);
        engine::DeleteFile(asset->kept_as);
    }
    if (engine::FileExists(asset->kept_as)) {
        engine::MainThread::Post([this, asset] {
            End(asset, asset->WithKeptFile({.outcome = engine::HttpReply::Outcome::Finished, .status = 200}));
        });
        return;
    }
    request.save_as = asset->kept_as;
    request.progress = [asset](int64_t received, int64_t total) { asset->TellProgress(received, total); };
    request.done = [this, asset](engine::HttpReply reply) {
        const bool kept = reply.Ok() && !asset->kept_as.empty();
        End(asset, kept ? asset->WithKeptFile(std::move(reply)) : std::move(reply));
    };
    engine::HttpClient::Shared().Send(std::move(request));
}

void AssetManager::End(const std::shared_ptr<LoadAsset>& asset, const engine::HttpReply& reply) {
    const auto place = std::find(loading_.begin(), loading_.end(), asset);
    if (place == loading_.end()) return;
    if (!reply.Ok() && asset->retries_left-- > 0) {
        Start(asset);
        return;
    }
    loading_.erase(place);
    if (reply.Ok()) {
        Deliver(*asset, reply);
    } else {
        engine::Guard("network error", [] { EVENT_NETWORK_ERROR.Raise(); });
    }
    StartWaiting();
}

void AssetManager::Deliver(const LoadAsset& asset, const engine::HttpReply& reply) {
    std::any made;
    engine::Guard("maker of assets", [&] { made = Make(asset, reply); });
    if (!made.has_value() && !asset.kept_as.empty()) engine::DeleteFile(asset.kept_as);
    for (const LoadAsset::LoadAssetCallBackVO& caller : asset.callers) {
        if (caller.callback) engine::Guard("asset", [&] { caller.callback(made); });
    }
}

std::any AssetManager::Make(const LoadAsset& asset, const engine::HttpReply& reply) const {
    if (asset.type == FILE_TYPE::WWW) return reply;
    if (asset.type == FILE_TYPE::BUNDLE) return asset.kept_as;
    const auto maker = makers_.find(asset.type);
    return maker == makers_.end() ? reply.body : maker->second(reply.body);
}

std::vector<AssetManager::LoadProcessor> AssetManager::GetLoadProcessor() const {
    std::vector<LoadProcessor> running;
    for (const auto& asset : loading_) running.push_back({asset->url, asset->progress});
    return running;
}

void AssetManager::Clear() {
    waiting_.clear();
    loading_.clear();
}

}  // namespace tolvi

INSTANCE(tolvi::AssetManager)
