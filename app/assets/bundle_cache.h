#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace game {

// The folder of the bundles that the device has, each in a file of its own.
std::string encryptedCachePath();

// The file of a bundle, whether it's named by a path or an address: "a/ui_main.bundle" is "ui_main0" there.
std::string GetEncryptedAssetLocalPath(std::string_view internal_id);

// Whether it's there, with the right length if that's known.
bool HashAssetCache(std::string_view internal_id, std::optional<int64_t> size = {});

}  // namespace game
