/*
 * A hash table with open addressing that leads from the five values of a hit's kind to the command
 * that waits for it. An entry counts only while its generation is the current one, so Clear
 * empties the table by raising a number. PlaceOf does the search for the other methods.
 */
#include "battle/combat/attack/hit_merger.h"

#include <utility>

#include "battle/combat/attack/attack_commond.h"

namespace game {

namespace {

bool IsSameKind(const HitMerger::Entry& a, const HitMerger::Entry& b) {
    return a.target_smid == b.target_smid && a.hero_smid == b.hero_smid && a.summon_smid == b.summon_smid &&
           a.session_id == b.session_id && a.type_value == b.type_value;
}

size_t HashOf(const HitMerger::Entry& entry) {
    uint64_t hash = 0;
    for (const int32_t part :
         {entry.target_smid, entry.hero_smid, entry.summon_smid, entry.session_id, entry.type_value}) {
        hash = (hash ^ static_cast<uint32_t>(part)) * 0x9E3779B97F4A7C15u;
        hash ^= hash >> 32;
    }
    return hash;
}

}  // namespace

// Where it is, or the free place for it.
size_t HitMerger::PlaceOf(const Entry& wanted) const {
    const size_t mask = entries_.size() - 1;
    size_t place = HashOf(wanted) & mask;
    // Ends at a free place at the latest, since FindOrAdd keeps at least half of them free.
    while (entries_[place].generation == generation_ && !IsSameKind(entries_[place], wanted)) {
        place = (place + 1) & mask;
    }
    return place;
}

HitMerger::Entry HitMerger::EntryFor(const AttackCommond& hit) const {
    return {hit.target_smid, hit.hero_smid, hit.summon_smid, hit.attacker_session_id,
            hit.type_value,  generation_,   hit.bucket_id};
}

const HitMerger::Entry& HitMerger::FindOrAdd(const AttackCommond& hit, bool& is_new) {
    const Entry wanted = EntryFor(hit);
    size_t place = PlaceOf(wanted);
    is_new = entries_[place].generation != generation_;
    if (is_new) {
        // With 256 places the 129th kind doubles the table. Growing moves the entries, so the
        // place found before no longer holds.
        if (++count_ * 2 > entries_.size()) {
            Grow();
            place = PlaceOf(wanted);
        }
        entries_[place] = wanted;
    }
    return entries_[place];
}

void HitMerger::MarkResolved(const AttackCommond& hit) {
    Entry& entry = entries_[PlaceOf(EntryFor(hit))];
    // A command queued while the last tick was resolved has lost its entry to Clear. The entry
    // found may then belong to a later command, which others can still join.
    if (entry.generation == generation_ && entry.bucket_id == hit.bucket_id) entry.is_resolved = true;
}

void HitMerger::Grow() {
    const std::vector<Entry> old = std::exchange(entries_, std::vector<Entry>(entries_.size() * 2));
    for (const Entry& entry : old) {
        if (entry.generation == generation_) entries_[PlaceOf(entry)] = entry;
    }
}

void HitMerger::Clear() {
    count_ = 0;
    // Generation 0 marks a place that was never used, so after an overflow the table starts anew
    // with 1.
    if (++generation_ == 0) *this = HitMerger();
}

}  // namespace game
