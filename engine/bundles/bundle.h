#pragma once

#include <map>
#include <optional>
#include <string>
#include <vector>

#include "engine/core/bytes.h"

namespace engine {

// A bundle of assets is one file: a zip archive, enciphered as ABEncyptStream reads it. Equal files give
// equal bundles.
Bytes PackBundle(const std::map<std::string, Bytes>& files);

// A file of a bundle, by its name there. Nothing when the bundle or the file is absent, damaged or
// unreasonably large. From any thread.
std::optional<Bytes> ReadFromBundle(const std::string& bundle, const std::string& name);

// The names of all files there; none when it's absent or damaged.
std::vector<std::string> ListBundle(const std::string& bundle);

}  // namespace engine
