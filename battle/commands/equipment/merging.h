#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <vector>

#include "battle/combat/effect_events.h"
#include "battle/commands/actor.h"

namespace game {

// Calls it with each `count` of these items that have the same value there, in rising order of the values.
// What is left over stays out.
template <size_t count, class Item, class Record, class Use>
void ForEachAlike(const std::vector<Item>& items, int32_t Record::*value, const Use& use) {
    std::map<int32_t, std::vector<Item>> groups;
    for (const Item& item : items) groups[(*item).*value].push_back(item);
    for (const auto& [shared, group] : groups) {
        for (size_t first = 0; first + count <= group.size(); first += count) {
            use(std::span<const Item>(group).subspan(first, count));
        }
    }
}

inline void PlayMergeSound(const Actor& actor) {
    constexpr int32_t merged = 345;
    if (actor.IsLocal()) ShowLive(EVENT_DEFINE::EVENT_SOUND_PLAY_SFX, merged);
}

}  // namespace game
