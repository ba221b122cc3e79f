/*
 * Turns a bundle's path or address into the name of its one file in the cache folder, and checks
 * for that file by existence or by length.
 */
#include "app/assets/bundle_cache.h"

#include <algorithm>

#include "engine/core/text.h"
#include "engine/io/files.h"

namespace game {

std::string encryptedCachePath() {
    return engine::PersistentFolder() + "/enab";
}

std::string GetEncryptedAssetLocalPath(std::string_view internal_id) {
    // Without a slash, find_last_of gives npos, and npos + 1 wraps to 0, so the whole name stays.
    std::string_view name = internal_id.substr(internal_id.find_last_of("/\\") + 1);
    name = name.substr(0, name.rfind('.'));
    return engine::Concat(encryptedCachePath(), "/", name, "0");
}

bool HashAssetCache(std::string_view internal_id, std::optional<int64_t> size) {
    const std::string path = GetEncryptedAssetLocalPath(internal_id);
    return size ? engine::FileSize(path) == size : engine::FileExists(path);
}

}  // namespace game
