#pragma once

#include <span>
#include <string>
#include <string_view>

namespace tolvi {
class ManifestFile;
}

namespace game {

// Whether the game waits for a table before it goes on.
enum class AtStart { Wait, GoOn };

// A table file, and the manager that reads it.
struct TableLoader {
    std::string_view file;
    tolvi::ManifestFile& (*manager)();
    AtStart at_start;
};
std::span<const TableLoader> TableLoaders();
// All of them, as packed in a folder. Throws when one is missing or broken.
void ReadTables(const std::string& folder);
// By the file's whole name. Null when it is no table.
const TableLoader* FindTableLoader(std::string_view file);

}  // namespace game
