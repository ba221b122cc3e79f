#pragma once

#include <cstdint>

#include "net/messages/heroes_records.h"

namespace game {

// Which heroes and pet accessories the player has entered into his book, how far that has brought him, and
// what he could enter now. Entries are known by a hero's first id, or the id of the accessory.
struct IllustratedBook {
    void Update(const S2C_Illustrated& told);

    int32_t DrawCount(int32_t entry) const;
    bool CanDrawHero(int32_t skin) const;
    bool CanDrawAccessory(int32_t accessory) const;
    bool HasReward() const;
    // Tells the red dots what there is to be done.
    void MarkNews() const;

    S2C_Illustrated state;
    bool is_known = false;
};

}  // namespace game
