#pragma once

#include <deque>
#include <mutex>
#include <utility>

namespace game {

// What other threads hand to the battle, in the order in which it came.
template <class T>
class Mailbox {
  public:
    void Put(T item) {
        const std::lock_guard lock(mutex_);
        items_.push_back(std::move(item));
    }
    // Answers whether there was one.
    bool Take(T& item) {
        const std::lock_guard lock(mutex_);
        if (items_.empty()) return false;
        item = std::move(items_.front());
        items_.pop_front();
        return true;
    }
    void Clear() {
        std::deque<T> dropped;
        const std::lock_guard lock(mutex_);
        dropped.swap(items_);
    }

  private:
    std::mutex mutex_;
    std::deque<T> items_;
};

}  // namespace game
