#include "app/assets/later_bundles.h"

#include <deque>
#include <utility>

#include "app/assets/asset_bundles.h"
#include "config/constants/define.h"
#include "config/managers/lobby/resource_config_managers.h"
#include "engine/io/device.h"

namespace game {

LaterBundles::~LaterBundles() {
    if (running_) running_->Clear();
}

void LaterBundles::Fetch() {
    if (running_ || engine::NetworkReachability() == engine::Network::MobileData) return;
    next_ = 0;
    FetchNext();
}

void LaterBundles::FetchNext() {
    const auto& entries = LoadingConfigManager::Instance().GetDownloadConfigList();
    while (next_ < entries.Count()) {
        const DownloadExpandVO& entry = entries[next_++];
        if (entry.label == DEFINE::PRE_DOWNLOAD_LABLE_KEY) continue;
        std::deque<AssetBundleVO> missing;
        AssetBundles::Instance().GetNeedDownLoadAssetBundle(entry.assets, missing);
        if (missing.empty()) continue;
        running_ = AssetBundles::DownLoadAssetBundle(
            DEFINE::BUNDLE_CDN_PATH(DEFINE::CURRENT_AB_VERSION.Get()), std::move(missing));
        running_->WhenDone(engine::Bind<&LaterBundles::OnArrival>(this));
        running_->Start();
        return;
    }
}

void LaterBundles::OnArrival() {
    running_ = nullptr;
    AssetBundles::Instance().UseNewBundles();  // also when only some have come
    FetchNext();
}

}  // namespace game
