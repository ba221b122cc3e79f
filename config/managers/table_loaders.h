#pragma once

#include <span>
#include <string_view>

namespace tolvi {
class ManifestFile;
}

namespace game {

// A table file, and the manager that reads it.
struct TableLoader {
    std::string_view file;
    tolvi::ManifestFile& (*manager)();
};
std::span<const TableLoader> TableLoaders();

}  // namespace game
