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

// The "trees" of enemies, whose nodes stand within each other.
void ExpandBehaviours(Source& table, Problems& problems);

// Rows that name another of their map as the one that they are "like" have its fields, too, but for those
// that they state themselves.
void ExpandLikeness(Source& table, Problems& problems);

// {"count": 3, "first": {"exp": 100}, "step": {"exp": 50}}, in a list or in place of one, is so many items,
// whose numbers grow by the step from each to the next. What only the step has begins at 0. With
// "from": {"2": {"cd": 30}} the third and all behind it have this in place of their own. "round" in place of
// "first" is a list of items that come again and again, all of them grown by a step.
void ExpandGrowth(Source& table, Problems& problems);

// Names of texts and art that follow from the number of a skin, and what it shares with its hero.
void ExpandSkins(Source& table);

// The "sounds" by their places in the list of all sounds, where the others are absent.
void ExpandSounds(Source& table);

}  // namespace game
