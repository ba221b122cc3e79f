#include "engine/core/pool.h"

#include <algorithm>
#include <array>
#include <bit>
#include <cstdint>
#include <mutex>

namespace engine {

#if defined(__SANITIZE_ADDRESS__)

// The address sanitizer has to see when each thing ends.
void* Pool::Take(size_t size) {
    return ::operator new(size);
}
void Pool::Return(void* memory, size_t) noexcept {
    ::operator delete(memory);
}

#else

namespace {

// Sizes are rounded up, so that a place fits many things: to 16 bytes, beyond 128 to one of four steps to
// each doubling. What is larger than the last one is no matter for a pool.
constexpr size_t unit = 16, largest = 1 << 20;

constexpr size_t KindOf(size_t size) {
    const size_t units = std::max<size_t>((size + unit - 1) / unit, 1);
    if (units <= 8) return units - 1;
    const auto doubling = static_cast<size_t>(std::bit_width(units - 1)) - 3;
    return doubling * 4 + ((units - 1) >> doubling);
}
constexpr size_t SizeOf(size_t kind) {
    if (kind < 8) return (kind + 1) * unit;
    return ((kind % 4 + 5) << (kind / 4 - 1)) * unit;
}
constexpr size_t kinds = KindOf(largest) + 1;
static_assert(SizeOf(kinds - 1) == largest && KindOf(129) == 8 && SizeOf(8) == 160);

struct Place {
    Place* next;
};
// Places that nobody uses.
struct Pile {
    Place* top = nullptr;
    int count = 0;

    void Put(Place* place) {
        place->next = top;
        top = place;
        ++count;
    }
    Place* Take() {
        Place* place = top;
        top = place->next;
        --count;
        return place;
    }
};

// What a thread takes at once from those that all share, and the same again is what it gives back.
constexpr int Handful(size_t kind) {
    return static_cast<int>(std::clamp<size_t>(8192 / SizeOf(kind), 1, 64));
}

struct SharedPile {
    std::mutex mutex;
    Pile pile;
};
std::array<SharedPile, kinds>& SharedPiles() {
    // Never destroyed: threads may outlive main().
    static auto& piles = *new std::array<SharedPile, kinds>;
    return piles;
}

void MoveTo(Pile& to, Pile& from, int count) {
    for (; count > 0 && from.count > 0; --count) to.Put(from.Take());
}

void Refill(Pile& pile, size_t kind) {
    const int handful = Handful(kind);
    SharedPile& shared = SharedPiles()[kind];
    const std::lock_guard lock(shared.mutex);
    MoveTo(pile, shared.pile, handful);
    if (pile.count > 0) return;
    const size_t size = SizeOf(kind);
    auto* fresh = static_cast<uint8_t*>(::operator new(size* static_cast<size_t>(handful)));
    for (int i = handful - 1; i >= 0; --i)
        pile.Put(reinterpret_cast<Place*>(fresh + size * static_cast<size_t>(i)));
}
void GiveBack(Pile& pile, size_t kind, int count) {
    SharedPile& shared = SharedPiles()[kind];
    const std::lock_guard lock(shared.mutex);
    MoveTo(shared.pile, pile, count);
}

// Each thread has piles of its own, and leaves them to the others when it ends.
struct OwnPiles {
    std::array<Pile, kinds> piles;

    ~OwnPiles() {
        has_ended = true;
        for (size_t kind = 0; kind < kinds; ++kind) GiveBack(piles[kind], kind, piles[kind].count);
    }
    // What ends still later on the same thread shares at once.
    static inline constinit thread_local bool has_ended = false;
};
thread_local OwnPiles own;

}  // namespace

void* Pool::Take(size_t size) {
    if (size > largest) return ::operator new(size);
    const size_t kind = KindOf(size);
    if (OwnPiles::has_ended) {
        Pile pile;
        Refill(pile, kind);
        Place* place = pile.Take();
        GiveBack(pile, kind, pile.count);
        return place;
    }
    Pile& pile = own.piles[kind];
    if (pile.count == 0) Refill(pile, kind);
    return pile.Take();
}

void Pool::Return(void* memory, size_t size) noexcept {
    if (size > largest) return ::operator delete(memory);
    const size_t kind = KindOf(size);
    if (OwnPiles::has_ended) {
        Pile pile;
        pile.Put(static_cast<Place*>(memory));
        return GiveBack(pile, kind, 1);
    }
    Pile& pile = own.piles[kind];
    pile.Put(static_cast<Place*>(memory));
    if (pile.count > 2 * Handful(kind)) GiveBack(pile, kind, Handful(kind));
}

#endif

}  // namespace engine
