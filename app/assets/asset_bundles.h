#pragma once

#include <cstdint>
#include <deque>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "app/assets/asset_bundle_handles.h"
#include "base/singleton.h"
#include "config/records/downloads.h"
#include "engine/core/callback.h"

namespace game {

// Assets that come in bundles: which there are, and which the device has. Each bundle is a file of its own,
// and stays enciphered. Main thread only.
//
// Assets are asked for by keys, which are their addresses. The bundles that theirs depends on are meant too.
class AssetBundles : public tolvi::Singleton<AssetBundles> {
  public:
    // ---- the catalogue
    // As it was when the client last ran.
    void Initialise();
    // Asks the content host. What is new there counts after Update.
    enum class News { None, Some, Unknown };
    void CheckForUpdates(engine::Callback<void(News news)> done);
    void Update();

    // ---- what is there
    // Adds the bundles that the device lacks; answers their bytes.
    int64_t GetNeedDownLoadAssetBundle(const std::vector<std::string>& keys,
                                       std::deque<AssetBundleVO>& missing) const;
    // By the names that their files have on the device.
    std::map<std::string, AssetBundleVO> GetAllAssetBundle(const std::vector<std::string>& keys) const;

    // Bundles have come: what they hold is found from now on.
    void UseNewBundles();

    // ---- getting them: neither has started yet
    static std::shared_ptr<AssetBundleDownloadHandle> DownLoadAssetBundle(std::string cdn_root_path,
                                                                          std::deque<AssetBundleVO> bundles);
    // Copies files that came with the client.
    static std::shared_ptr<AssetBundleUnzipHandle> UnzipAssetBundle(const std::vector<std::string>& files);

    // Where those files are: in the packaged folder, and in full.
    static std::string AndroidLocalZipPath() { return "aa/Android"; }
    static std::string AndroidLocalZipLoadUrl();

  private:
    // Without what cannot be read or makes no sense.
    static std::optional<AssetCatalogueVO> Parse(std::string_view text);
    void Use(AssetCatalogueVO catalogue);
    std::vector<const AssetBundleVO*> GatherDependencies(const std::vector<std::string>& keys) const;

    AssetCatalogueVO catalogue_;
    AssetCatalogueVO update_;
    std::multimap<std::string_view, const AssetBundleVO*> by_key_;
};

}  // namespace game
