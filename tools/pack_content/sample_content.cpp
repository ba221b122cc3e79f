/*
 * Gives tests the packed content: read from an earlier packing if all sources are older than its
 * stamp, or else packed from the sources at once.
 */
#include "tools/pack_content/sample_content.h"

#include <algorithm>
#include <filesystem>

#include "engine/core/error.h"
#include "engine/io/files.h"

namespace game {

namespace fs = std::filesystem;

const PackedContent& SampleContent() {
    // Made once for the process; if this throws, the next call tries again.
    static const PackedContent content = [] {
        if (std::optional<PackedContent> packed = ReadPacked(CONTENT_FOLDER, PACKED_CONTENT))
            return *std::move(packed);
        PackedContent packed = PackContent(CONTENT_FOLDER);
        if (!packed.problems.empty()) engine::Throw(engine::ErrorKind::Format, packed.problems.front());
        return packed;
    }();
    return content;
}

std::string ContentFolder() {
    return CONTENT_FOLDER;
}

std::optional<PackedContent> ReadPacked(const std::string& sources, const std::string& folder) {
    const std::string stamp = folder + ".stamp";
    if (!engine::FileExists(stamp)) return std::nullopt;
    const fs::file_time_type packed_at = fs::last_write_time(stamp);
    // A folder has the time at which the last file came or went.
    const auto is_older = [&](const fs::directory_entry& entry) {
        // An equal time counts as changed, so a write in the same tick as the stamp leads to a new
        // packing.
        return entry.last_write_time() < packed_at;
    };
    // The iterator doesn't visit its own root, so the root is tested apart.
    const fs::recursive_directory_iterator all(sources);
    if (!is_older(fs::directory_entry(sources)) || !std::all_of(begin(all), end(all), is_older))
        return std::nullopt;

    PackedContent content;
    for (const auto& entry : fs::recursive_directory_iterator(folder)) {
        if (!entry.is_regular_file()) continue;
        // generic_string has forward slashes on each platform.
        content.files[entry.path().lexically_relative(folder).generic_string()] =
            engine::ReadFile(entry.path().string()).value();
    }
    return content;
}

}  // namespace game
