#include "engine/core/pool.h"

#include <algorithm>
#include <bit>
#include <mutex>
#include <utility>

namespace engine {

namespace {

// The places of one size. Each that is free begins with the way to the next one.
class Places {
  public:
    struct Place {
        Place* next;
    };

    void* Take(size_t size) {
        const std::lock_guard lock(mutex_);
        if (!free_) AddAsMany(size);
        return std::exchange(free_, free_->next);
    }
    void Return(void* memory) {
        const std::lock_guard lock(mutex_);
        free_ = new (memory) Place{free_};
    }

  private:
    // As there are by now: those that grow slowly soon ask for memory no more.
    void AddAsMany(size_t size) {
        const size_t more = std::max<size_t>(count_, 1);
        auto* const memory = static_cast<std::byte*>(::operator new(more* size));
        for (size_t i = more; i-- > 0;) free_ = new (memory + i * size) Place{free_};
        count_ += more;
    }

    std::mutex mutex_;
    Place* free_ = nullptr;
    size_t count_ = 0;
};

// Sizes are powers of two.
int SizeClass(size_t size) {
    return std::bit_width(std::max(size, sizeof(Places::Place)) - 1);
}

Places& PlacesOf(int size_class) {
    // Never destroyed: threads may outlive main().
    static auto* const places = new Places[sizeof(size_t) * 8 + 1];
    return places[size_class];
}

}  // namespace

#if defined(__SANITIZE_ADDRESS__)

// It has to see when each thing ends.
void* Pool::Take(size_t size) {
    return ::operator new(size);
}
void Pool::Return(void* memory, size_t) noexcept {
    ::operator delete(memory);
}

#else

void* Pool::Take(size_t size) {
    const int size_class = SizeClass(size);
    return PlacesOf(size_class).Take(size_t{1} << size_class);
}

void Pool::Return(void* memory, size_t size) noexcept {
    PlacesOf(SizeClass(size)).Return(memory);
}

#endif

}  // namespace engine
