/*
 * Keeps hit records for reuse and hands them out by id. Spawn takes the id at first_free_,
 * returned ids join the end of free_, and AddBlock supplies another block when nothing is left, so
 * ids go round in turn.
 */
#include "battle/combat/attack/attack_commond.h"

namespace game {

AttackCommond& AttackCommondCacheBucket::Spawn() {
    if (first_free_ == free_.size()) AddBlock();
    const int32_t id = free_[first_free_++];
    // Used ids pile up in front of first_free_. Cutting them off a whole block at a time keeps
    // free_ short without moving its contents on each call.
    if (first_free_ == default_bucket_size) {
        free_.erase(free_.begin(), free_.begin() + default_bucket_size);
        first_free_ = 0;
    }
    return GetCommondByID(id);
}

std::vector<const AttackCommond*> AttackCommondCacheBucket::Spawned() const {
    std::vector<bool> is_free(records_.size());
    for (size_t i = first_free_; i < free_.size(); ++i) is_free[static_cast<size_t>(free_[i])] = true;
    std::vector<const AttackCommond*> spawned;
    for (const AttackCommond& one : records_) {
        if (!is_free[static_cast<size_t>(one.bucket_id)]) spawned.push_back(&one);
    }
    return spawned;
}

void AttackCommondCacheBucket::Clear() {
    records_.clear();
    free_.clear();
    free_.reserve(2 * default_bucket_size);
    first_free_ = 0;
    AddBlock();
}

void AttackCommondCacheBucket::AddBlock() {
    for (int32_t i = 0; i < default_bucket_size; ++i) {
        const int32_t id = static_cast<int32_t>(records_.size());
        records_.emplace_back().bucket_id = id;
        free_.push_back(id);
    }
}

}  // namespace game
