#include "battle/combat/attack/attack_commond.h"

namespace game {

AttackCommond& AttackCommondCacheBucket::Spawn() {
    if (first_free_ == free_.size()) AddBlock();
    const int32_t id = free_[first_free_++];
    if (first_free_ == default_bucket_size) {
        free_.erase(free_.begin(), free_.begin() + default_bucket_size);
        first_free_ = 0;
    }
    return GetCommondByID(id);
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
