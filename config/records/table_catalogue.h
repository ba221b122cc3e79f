#pragma once

#include <span>
#include <string_view>

#include "base/serialization/record.h"

namespace game {

// A table file, and the record that it holds.
struct TableFile {
    std::string_view path;  // with "*" where there are many; the first that fits counts
    const tolvi::RecordType* record;
};
std::span<const TableFile> TableFiles();

std::span<const tolvi::RecordType* const> AllTableRecords();

}  // namespace game
