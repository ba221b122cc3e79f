#pragma once

#include <algorithm>
#include <functional>
#include <mutex>
#include <optional>
#include <span>
#include <utility>
#include <vector>

#include "base/fixed_array.h"

namespace tolvi {

namespace detail {
// Of so many items, whatever less(a, b) answers.
std::vector<int> SortedIndices(int count, const std::function<bool(int, int)>& less);
}  // namespace detail

// A list that one thread changes while others read it. Readers walk a snapshot, which is made when somebody
// asks for it after a change: a change copies nothing, and a loop over the snapshot may change the list.
template <class T>
class ConcurrentList {
  public:
    ConcurrentList() = default;
    explicit ConcurrentList(std::vector<T> list) : items_(std::move(list)) {}
    ConcurrentList(const ConcurrentList&) = delete;
    ConcurrentList& operator=(const ConcurrentList&) = delete;

    // The same one for everybody until the next change.
    FixedArray<T> GetReadOnlyArray() const {
        const std::lock_guard lock(mutex_);
        if (!snapshot_ || snapshot_->verion() != version_) snapshot_.emplace(items_, version_);
        return *snapshot_;
    }

    int Count() const {
        const std::lock_guard lock(mutex_);
        return static_cast<int>(items_.size());
    }
    T operator[](int index) const {
        const std::lock_guard lock(mutex_);
        return items_[Checked(index)];
    }
    bool Contains(const T& o) const { return GetReadOnlyArray().Contains(o); }
    // The first place, or -1.
    int IndexOf(const T& o) const { return GetReadOnlyArray().IndexOf(o); }

    void Set(int index, const T& value) {
        const std::lock_guard lock(mutex_);
        ++version_;
        items_[Checked(index)] = value;
    }
    void Add(const T& e) {
        const std::lock_guard lock(mutex_);
        ++version_;
        items_.push_back(e);
    }
    // Answers whether there was something to add.
    bool AddRange(std::span<const T> c) {
        if (c.empty()) return false;
        const std::lock_guard lock(mutex_);
        ++version_;
        items_.insert(items_.end(), c.begin(), c.end());
        return true;
    }
    bool AddRange(const ConcurrentList& c) { return AddRange(c.GetReadOnlyArray()); }
    // Removes the first that is equal. Answers whether there was one.
    bool Remove(const T& o) {
        const std::lock_guard lock(mutex_);
        ++version_;
        const auto found = std::find(items_.begin(), items_.end(), o);
        if (found == items_.end()) return false;
        items_.erase(found);
        return true;
    }
    void RemoveAt(int index) {
        const std::lock_guard lock(mutex_);
        ++version_;
        items_.erase(items_.begin() + Checked(index));
    }
    void Clear() {
        const std::lock_guard lock(mutex_);
        ++version_;
        items_.clear();
        snapshot_.reset();
    }

    // By a function of two items that answers a negative number, zero or a positive one. Equal items keep
    // their order. Whatever the function answers, no item is lost; when it throws, nothing changes.
    template <class Comparison>
    void Sort(Comparison comparison) {
        const std::lock_guard lock(mutex_);
        ++version_;
        std::vector<T> sorted;
        sorted.reserve(items_.size());
        const auto less = [&](int a, int b) { return comparison(items_[a], items_[b]) < 0; };
        for (const int index : detail::SortedIndices(static_cast<int>(items_.size()), less)) {
            sorted.push_back(items_[index]);
        }
        items_.swap(sorted);
    }

  private:
    int Checked(int index) const {
        if (index < 0 || index >= static_cast<int>(items_.size())) {
            engine::Throw(engine::ErrorKind::OutOfRange, "index of a concurrent list");
        }
        return index;
    }

    mutable std::recursive_mutex mutex_;  // comparisons and equality may ask the list itself
    std::vector<T> items_;
    int version_ = 0;
    mutable std::optional<FixedArray<T>> snapshot_;
};

}  // namespace tolvi
