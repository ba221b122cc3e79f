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
        const size_t bytes = more * size;
        auto* const memory = static_cast<std::byte*>(::operator new(bytes));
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

// The address sanitizer has to see when each thing ends.
#if defined(__SANITIZE_ADDRESS__)
constexpr bool keeps_places = false;
#else
constexpr bool keeps_places = true;
#endif

}  // namespace

void* Pool::Take(size_t size) {
    if (!keeps_places) return ::operator new(size);
    const int size_class = SizeClass(size);
    return PlacesOf(size_class).Take(size_t{1} << size_class);
}

void Pool::Return(void* memory, size_t size) noexcept {
    if (!keeps_places) return ::operator delete(memory);
    PlacesOf(SizeClass(size)).Return(memory);
}

}  // namespace engine
