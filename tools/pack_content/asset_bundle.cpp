/*
 * Packs files into a bundle, describes it for the catalogue, and turns the catalogue into JSON
 * bytes.
 */
#include "tools/pack_content/asset_bundle.h"

#include "base/md5_utils.h"
#include "base/storage/json_manager.h"
#include "engine/bundles/bundle.h"
#include "engine/core/text.h"

namespace game {

AssetBundleVO PackAssets(std::string_view name, const std::map<std::string, engine::Bytes>& files,
                         engine::Bytes& packed) {
    // Has to come first, because name and size are both taken from the packed bytes. The name
    // therefore changes whenever the content does.
    packed = engine::PackBundle(files);
    AssetBundleVO bundle;
    // The client takes a file of this name and length for the right one.
    bundle.name = engine::Concat(name, "_", tolvi::MD5Utils::hex_md5(engine::AsText(packed)), ".bundle");
    bundle.size = std::ssize(packed);
    for (const auto& [address, content] : files) bundle.assets.push_back(address);
    return bundle;
}

engine::Bytes CatalogueFile(const AssetCatalogueVO& catalogue) {
    const std::string text = tolvi::JsonManager::JsonVoToString(catalogue);
    return {text.begin(), text.end()};
}

}  // namespace game
