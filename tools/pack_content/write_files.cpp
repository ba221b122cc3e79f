/*
 * Makes a folder hold the given files and no others: strays are removed first, then each file
 * whose bytes differ is replaced. Files that are the same stay untouched, and folders that have
 * become empty remain.
 */
#include <filesystem>
#include <fstream>
#include <vector>

#include "engine/core/error.h"
#include "engine/io/files.h"
#include "tools/pack_content/pack_content.h"

namespace game {

namespace fs = std::filesystem;

void WriteFiles(const std::map<std::string, engine::Bytes, std::less<>>& files, const std::string& folder) {
    fs::create_directories(folder);
    // Collected first, because it's unspecified whether a walk notices what is removed during it.
    std::vector<fs::path> others;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        const std::string path = entry.path().lexically_relative(folder).generic_string();
        if (!entry.is_directory() && !files.contains(path)) others.push_back(entry.path());
    }
    for (const fs::path& other : others) fs::remove(other);
    for (const auto& [path, bytes] : files) {
        const fs::path place = fs::path(folder) / path;
        if (fs::exists(place) && engine::ReadFile(place.string()) == bytes) continue;
        fs::create_directories(place.parent_path());
        // A server may be reading the old one.
        const fs::path fresh = place.string() + ".new";
        std::ofstream file(fresh, std::ios::binary);
        file.write(reinterpret_cast<const char*>(bytes.data()), static_cast<std::streamsize>(bytes.size()));
        // Closing writes out what is still buffered, so a full disk shows in the test below,
        // before the old file is replaced.
        file.close();
        if (!file) engine::Throw(engine::ErrorKind::Io, "cannot write " + fresh.string());
        fs::rename(fresh, place);
    }
}

}  // namespace game
