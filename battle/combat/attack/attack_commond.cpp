#include "battle/combat/attack/attack_commond.h"

namespace game {

AttackCommond& AttackCommondCacheBucket::Spawn() {
    if (free_.empty()) AddBlock();
    const int32_t id = free_.front();
    free_.pop_front();
    return GetCommondByID(id);
}

void AttackCommondCacheBucket::Clear() {
    records_.clear();
    free_.clear();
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
