#include "base/trace.h"

#include <algorithm>
#include <array>

namespace tolvi {

bool Trace::Choose(std::string_view names) {
    struct Row {
        std::string_view name;
        std::atomic<bool>& flag;
        bool chosen = false;
    };
    std::array rows{Row{"messages", messages}, Row{"events", events}, Row{"commands", commands}};
    do {
        const std::string_view name = names.substr(0, names.find(','));
        const auto row =
            std::find_if(rows.begin(), rows.end(), [&](const Row& row) { return row.name == name; });
        if (row == rows.end()) return false;
        row->chosen = true;
        names.remove_prefix(std::min(name.size() + 1, names.size()));
    } while (!names.empty());
    for (const Row& row : rows) row.flag = row.chosen;
    return true;
}

}  // namespace tolvi
