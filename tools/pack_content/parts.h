#pragma once

#include <string_view>

#include "tools/pack_content/source.h"

namespace game {

// A table is written in one file or in several: the name of a table ends at the first dot, so
// "item.tower.json" is a part of "item". These put a part behind those before it, and add a problem for what
// two of them have.

// Of a table: its maps get longer, and those lists whose rows have a key (ContentFeature::keys). All other
// fields, and lists whose places count, stand in one part.
void JoinTable(std::string_view table, Source& whole, Source part, Problems& problems);
// Of something that is a map itself, as the texts.
void JoinMap(Source& whole, Source part, Problems& problems);

}  // namespace game
