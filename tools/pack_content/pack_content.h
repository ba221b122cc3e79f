#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "config/constants/host_settings.h"
#include "engine/core/bytes.h"

namespace game {

// All that the content host serves: tables, texts, and the documents that list them. Equal sources and hosts
// give equal files.
struct PackedContent {
    // The file of a table or text, as "hero_config.bytes" or "map/m1.bytes". Throws when there is none.
    const engine::Bytes& Resource(std::string_view path) const;
    // Tells clients of these servers, in place of those it was packed for.
    void SetHosts(const HostSettings& hosts);

    std::map<std::string, engine::Bytes, std::less<>> files;  // by path on the host
    std::vector<std::string> problems;                        // with any, there are no files
};

// Packs the sources in a folder; content/README.md tells what they look like. Art that tools/pack_art has
// packed into another folder, and films of tools/pack_films, go with them if they're there.
PackedContent PackContent(const std::string& sources, const HostSettings& hosts = {},
                          const std::string& art = {}, const std::string& films = {});

// Makes the folder hold these files and no others. Files that are there already stay as they are. Throws when
// the disk refuses.
void WriteFiles(const std::map<std::string, engine::Bytes, std::less<>>& files, const std::string& folder);

}  // namespace game
