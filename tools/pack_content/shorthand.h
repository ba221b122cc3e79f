#pragma once

#include <string_view>

#include "tools/pack_content/source.h"

namespace game {

// Tables keep the nodes of all triggers, and the events of all skills, in lists by kind, and name them by
// their places. Sources keep them where they belong; these move them into the lists. content/README.md has
// examples.

// The "nodes" of each pipeline.
void ExpandTriggers(Source& table, Problems& problems);
// The "events" of each timeline.
void ExpandSkills(Source& table, Problems& problems);

// The "sounds" by their places in the list of all sounds, where the others are absent.
void ExpandSounds(Source& table);

}  // namespace game
