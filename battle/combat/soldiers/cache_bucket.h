#pragma once

#include <algorithm>
#include <cstddef>
#include <cstdint>
#include <deque>
#include <span>
#include <vector>

namespace game {

// Memory of the same size for each of many units. Whoever leaves gives its bucket to the next one.
template <class T>
class CacheBucket {
  public:
    // How many there are at first, and how many values each holds.
    CacheBucket(int32_t bucket_size, int32_t cache_length)
        : bucket_size_(bucket_size), cache_length_(static_cast<size_t>(cache_length)) {
        Clear();
    }

    // A bucket stays where it is until Clear.
    std::span<T> GetBucket(int32_t bucket_id) { return buckets_.at(static_cast<size_t>(bucket_id)); }
    std::span<const T> GetBucket(int32_t bucket_id) const {
        return buckets_.at(static_cast<size_t>(bucket_id));
    }
    // The one that has been free for the longest time, all zero. There are always more.
    int32_t DequeueId() {
        if (free_.empty()) AddBuckets();
        const int32_t id = free_.front();
        free_.pop_front();
        return id;
    }
    void RecycleId(int32_t bucket_id) {
        std::ranges::fill(GetBucket(bucket_id), T());
        free_.push_back(bucket_id);
    }
    void Clear() {
        buckets_.clear();
        free_.clear();
        AddBuckets();
    }

  private:
    void AddBuckets() {
        for (int32_t i = 0; i < bucket_size_; ++i) {
            free_.push_back(static_cast<int32_t>(buckets_.size()));
            buckets_.emplace_back(cache_length_);
        }
    }

    const int32_t bucket_size_;
    const size_t cache_length_;
    std::deque<std::vector<T>> buckets_;
    std::deque<int32_t> free_;
};

}  // namespace game
