#pragma once

#include <memory>
#include <mutex>
#include <utility>

namespace tolvi {

// A value that one thread puts out whole while others read it: readers keep the one they got. For sets, maps
// and texts; numbers are Cells.
template <class T>
class Published {
  public:
    Published() : Published(T()) {}
    Published(T value) : value_(std::make_shared<const T>(std::move(value))) {}
    Published(const Published&) = delete;
    Published& operator=(const Published&) = delete;

    std::shared_ptr<const T> Get() const {
        const std::lock_guard lock(mutex_);
        return value_;
    }
    void Set(T value) {
        auto next = std::make_shared<const T>(std::move(value));
        const std::lock_guard lock(mutex_);
        value_.swap(next);
    }
    // Puts out a changed copy. For the one thread that writes.
    template <class Changer>
    void Change(Changer&& changer) {
        T value = *Get();
        std::forward<Changer>(changer)(value);
        Set(std::move(value));
    }

  private:
    mutable std::mutex mutex_;
    std::shared_ptr<const T> value_;
};

}  // namespace tolvi
