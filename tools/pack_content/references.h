#pragma once

#include <functional>
#include <map>
#include <set>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "base/serialization/record.h"
#include "tools/pack_content/content_feature.h"
#include "tools/pack_content/source.h"

namespace game {

// A table as it was read from its source.
struct PackedTable {
    const tolvi::RecordType* type;
    tolvi::AnyRow record;
};
// By path without extension: "hero_config", "map/m1".
using PackedTables = std::map<std::string, PackedTable, std::less<>>;

// A place in a source that names something elsewhere.
struct Mention {
    std::string_view to;
    std::string value;
    std::string table;  // with its folder, as "map/m1"
    SourcePlace place;
    std::string where;
};

// Those of all families.
std::span<const Reference> References();

// Those of a field: often none, sometimes several.
std::vector<const Reference*> ReferencesOf(std::string_view record, std::string_view field);

// What is no table, as "string": all that there is.
using OtherKeys = std::map<std::string_view, const std::set<std::string, std::less<>>&>;

// Adds a problem for each mention of something that isn't there.
void CheckMentions(const std::vector<Mention>& mentions, const PackedTables& tables, const OtherKeys& others,
                   Problems& problems);

}  // namespace game
