#pragma once

#include <cstddef>
#include <cstdint>
#include <vector>

namespace game {

struct AttackCommond;

// Finds the hit that waits already when another one of the same kind comes. Thousands come in a tick, so it
// takes no memory for each and is emptied at once.
class HitMerger {
  public:
    struct Entry {
        int32_t target_smid, hero_smid, summon_smid, session_id, type_value;
        uint32_t generation = 0;
        int32_t bucket_id = 0;
        bool is_resolved = false;  // too late for others to join
    };

    // Of this kind, and whether it is a new one.
    const Entry& FindOrAdd(const AttackCommond& hit, bool& is_new);
    // Nobody joins this one any more.
    void MarkResolved(const AttackCommond& hit);
    void Clear();

  private:
    Entry EntryFor(const AttackCommond& hit) const;
    size_t PlaceOf(const Entry& wanted) const;
    void Grow();

    std::vector<Entry> entries_ = std::vector<Entry>(256);  // a power of two; others are free
    uint32_t generation_ = 1;                               // of the entries that count
    size_t count_ = 0;
};

}  // namespace game
