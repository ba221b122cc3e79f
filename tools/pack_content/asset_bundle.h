#pragma once

#include <map>
#include <string>
#include <string_view>

#include "config/records/downloads.h"
#include "engine/core/bytes.h"

namespace game {

// Packed art is a folder with bundles and this list of them.
constexpr std::string_view art_catalogue = "catalogue.json";

// Packs files by their addresses; answers what the catalogue tells of them.
AssetBundleVO PackAssets(std::string_view name, const std::map<std::string, engine::Bytes>& files,
                         engine::Bytes& packed);
engine::Bytes CatalogueFile(const AssetCatalogueVO& catalogue);

}  // namespace game
