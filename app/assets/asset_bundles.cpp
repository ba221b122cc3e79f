#include "app/assets/asset_bundles.h"

#include <algorithm>
#include <set>
#include <utility>

#include "app/assets/bundle_cache.h"
#include "base/storage/download_manager.h"
#include "base/storage/json_manager.h"
#include "config/constants/define.h"
#include "engine/assets/assets.h"
#include "engine/core/guard.h"
#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

using tolvi::JsonManager;

// ---- the catalogue

std::optional<AssetCatalogueVO> AssetBundles::Parse(std::string_view text) {
    std::optional<AssetCatalogueVO> catalogue;
    engine::Guard("catalogue of bundles",
                  [&] { catalogue = JsonManager::StringToVO<AssetCatalogueVO>(text); });
    const auto is_sound = [](const AssetBundleVO& bundle) {
        const std::string file = GetEncryptedAssetLocalPath(bundle.name);
        return bundle.size > 0 && engine::IsPlainFileName(file.substr(file.rfind('/') + 1));
    };
    if (catalogue && !std::all_of(catalogue->bundles.begin(), catalogue->bundles.end(), is_sound)) {
        catalogue.reset();
    }
    return catalogue;
}

void AssetBundles::Initialise() {
    const std::string path = DEFINE::LOCAL_BUNDLE_CATALOGUE_PATH();
    const std::optional<std::string> saved =
        engine::FileExists(path) ? engine::ReadTextFile(path) : std::nullopt;
    Use(saved ? Parse(*saved).value_or(AssetCatalogueVO()) : AssetCatalogueVO());
}

void AssetBundles::CheckForUpdates(engine::Callback<void(News news)> done) {
    using tolvi::DownLoadManager;
    DownLoadManager::Instance().DownloadFiles(
        DEFINE::BUNDLE_CATALOGUE_URL(DEFINE::CURRENT_AB_VERSION.Get()), DownLoadManager::Cache::Skip,
        [this, done](const std::string&, const tolvi::DownloadedData& data) {
            std::optional<AssetCatalogueVO> found = Parse(DownLoadManager::DataAsText(data));
            if (!found) return done(News::Unknown);
            update_ = std::move(*found);
            done(update_ == catalogue_ ? News::None : News::Some);
        });
}

void AssetBundles::Update() {
    engine::WriteTextFile(DEFINE::LOCAL_BUNDLE_CATALOGUE_PATH(), JsonManager::JsonVoToString(update_));
    Use(update_);
}

void AssetBundles::Use(AssetCatalogueVO catalogue) {
    by_key_.clear();
    catalogue_ = std::move(catalogue);
    for (const AssetBundleVO& bundle : catalogue_.bundles) {
        by_key_.emplace(bundle.name, &bundle);
        for (const std::string& address : bundle.assets) by_key_.emplace(address, &bundle);
    }
    UseNewBundles();
}

void AssetBundles::UseNewBundles() {
    engine::AssetFiles files;
    for (const AssetBundleVO& bundle : catalogue_.bundles) {
        const std::string path = GetEncryptedAssetLocalPath(bundle.name);
        const bool is_there = HashAssetCache(bundle.name, bundle.size);
        for (const std::string& address : bundle.assets) {
            // The latest counts, once it's there.
            if (is_there || !files.contains(address)) files[address] = {.path = path, .inside = address};
        }
    }
    engine::Assets& assets = engine::Assets::Current();
    assets.Files().UseDownloads(std::move(files));
    assets.NoteNewFiles();
}

// ---- what is there

std::vector<const AssetBundleVO*> AssetBundles::GatherDependencies(
    const std::vector<std::string>& keys) const {
    std::vector<const AssetBundleVO*> found;
    std::set<const AssetBundleVO*> known;
    const auto add = [&](const std::string& key) {
        const auto [first, end] = by_key_.equal_range(key);
        for (auto bundle = first; bundle != end; ++bundle) {
            if (known.insert(bundle->second).second) found.push_back(bundle->second);
        }
    };
    for (const std::string& key : keys) add(key);
    for (size_t i = 0; i < found.size(); ++i) {
        for (const std::string& needed : found[i]->dependencies) add(needed);
    }
    return found;
}

int64_t AssetBundles::GetNeedDownLoadAssetBundle(const std::vector<std::string>& keys,
                                                 std::deque<AssetBundleVO>& missing) const {
    int64_t size = 0;
    for (const AssetBundleVO* bundle : GatherDependencies(keys)) {
        if (HashAssetCache(bundle->name, bundle->size)) continue;
        missing.push_back(*bundle);
        size += bundle->size;
    }
    return size;
}

std::map<std::string, AssetBundleVO> AssetBundles::GetAllAssetBundle(
    const std::vector<std::string>& keys) const {
    std::map<std::string, AssetBundleVO> bundles;
    for (const AssetBundleVO* bundle : GatherDependencies(keys)) {
        const std::string file = GetEncryptedAssetLocalPath(bundle->name);
        bundles[file.substr(file.rfind('/') + 1)] = *bundle;
    }
    return bundles;
}

// ---- getting them

std::shared_ptr<AssetBundleDownloadHandle> AssetBundles::DownLoadAssetBundle(
    std::string cdn_root_path, std::deque<AssetBundleVO> bundles) {
    return std::make_shared<AssetBundleDownloadHandle>(std::move(cdn_root_path), std::move(bundles));
}

std::shared_ptr<AssetBundleUnzipHandle> AssetBundles::UnzipAssetBundle(
    const std::vector<std::string>& files) {
    return std::make_shared<AssetBundleUnzipHandle>(files);
}

std::string AssetBundles::AndroidLocalZipLoadUrl() {
    return engine::Concat(engine::PackagedFolder(), "/", AndroidLocalZipPath());
}

}  // namespace game

INSTANCE(game::AssetBundles)
