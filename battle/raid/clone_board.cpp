/*
 * Keeps what is known of the clones in a published map, keyed by room and unit. Add takes a clone
 * in once; after that, reports go through LowerField, which lets a value fall but not rise, so
 * late or repeated ones do no harm. A real change sets has_changed_, which TakeChange hands on and
 * resets.
 */
#include "battle/raid/clone_board.h"

#include <algorithm>

namespace game {

using engine::BigInt;

void CloneBoard::Add(const P3EnemyVO& clone) {
    // Announced again by a slow client it is what it was: one that has fallen stays so.
    if (Find(clone.room_index, clone.smid)) return;
    clones_.Change([&](auto& clones) { clones[{clone.room_index, clone.smid}] = clone; });
    has_changed_ = true;
}

void CloneBoard::Lower(int32_t room_index, int32_t smid, const BigInt& hp) {
    LowerField({room_index, smid}, &P3EnemyVO::current_hp, hp);
}
void CloneBoard::LowerShield(int32_t room_index, int32_t smid, const BigInt& shield) {
    LowerField({room_index, smid}, &P3EnemyVO::current_shield, shield);
}

void CloneBoard::LowerField(const Key& key, BigInt P3EnemyVO::*field, const BigInt& value) {
    const P3EnemyVO* clone = Find(key.first, key.second);
    // With 300 known, a late report of 400 is dropped, and so is a second 300, which would
    // otherwise wake the screens for nothing.
    if (!clone || value >= clone->*field) return;
    clones_.Change([&](auto& clones) { clones[key].*field = value; });
    has_changed_ = true;
}

void CloneBoard::Clear() {
    clones_.Set({});
    // A change not yet taken is forgotten together with the clones.
    has_changed_ = false;
}

bool CloneBoard::AnyLives() const {
    // A shield that is left doesn't count, and an empty board has nobody alive.
    return std::ranges::any_of(*clones_.Get(), [](const auto& clone) { return clone.second.current_hp > 0; });
}

const P3EnemyVO* CloneBoard::Find(int32_t room_index, int32_t smid) const {
    const auto clones = clones_.Get();
    const auto found = clones->find({room_index, smid});
    return found == clones->end() ? nullptr : &found->second;
}

std::vector<P3EnemyVO> CloneBoard::All() const {
    const auto clones = clones_.Get();
    std::vector<P3EnemyVO> all;
    for (const auto& [key, clone] : *clones) all.push_back(clone);
    return all;
}

void CloneBoard::AddTo(StateDigest& digest) const {
    const auto clones = clones_.Get();
    for (const auto& [key, clone] : *clones) {
        digest.AddAll(key.first, key.second, clone.current_hp, clone.current_shield);
    }
}

}  // namespace game
