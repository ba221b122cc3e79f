#include "base/ordered_set.h"

#include <random>

namespace tolvi {

PositionIndex::Factor::Factor() {
    std::random_device random;
    value = uint64_t{random()} << 32 | random() | 1;
}

// Before all other globals, since there are sets and maps among them.
[[gnu::init_priority(101)]] const PositionIndex::Factor PositionIndex::factor_;

void PositionIndex::Put(Slot slot) {
    size_t at = Home(slot.mark);
    while (slots_[at].place) at = Next(at);
    slots_[at] = slot;
}

void PositionIndex::Add(size_t hash, size_t position) {
    if (2 * (position + 1) > slots_.size()) {
        std::vector<Slot> old(slots_.empty() ? 32 : 2 * slots_.size());
        old.swap(slots_);
        for (const Slot& slot : old) {
            if (slot.place) Put(slot);
        }
    }
    Put({MarkOf(hash), static_cast<uint32_t>(position + 1)});
}

void PositionIndex::Remove(size_t hash, size_t position) {
    const uint32_t place = static_cast<uint32_t>(position + 1);
    size_t hole = Home(MarkOf(hash));
    while (slots_[hole].place != place) hole = Next(hole);

    // Whoever was pushed past the hole moves back into it, so that a search never ends too early.
    const size_t mask = slots_.size() - 1;
    for (size_t at = Next(hole); slots_[at].place; at = Next(at)) {
        const size_t pushed = (at - Home(slots_[at].mark)) & mask;
        if (pushed < ((at - hole) & mask)) continue;
        slots_[hole] = slots_[at];
        hole = at;
    }
    slots_[hole] = {};

    for (Slot& slot : slots_) slot.place -= slot.place > place;
}

template class OrderedSet<int32_t>;
template class OrderedSet<int64_t>;
template class OrderedSet<std::string>;

}  // namespace tolvi
