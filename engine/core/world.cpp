/*
 * Makes the objects that worlds own and ends them with their world. Each kind gets one slot number
 * that holds in every world, and a thread's slots_ points at the array of its current world. What
 * a world makes is also listed in order, so that its destructor can go backwards.
 */
#include "engine/core/world.h"

#include <vector>

#include "engine/core/error.h"

namespace engine {

struct World::Owned {
    struct One {
        void* one;
        void (*end)(void* one);
        Slot* slot;
    };

    Slot slots[slot_count] = {};
    std::mutex mutex;
    std::vector<One> in_order;

    void Add(const One& one) {
        const std::lock_guard lock(mutex);
        in_order.push_back(one);
    }
    // The lock is released before the caller ends the object, whose destructor may add another.
    bool TakeLatest(One& latest) {
        const std::lock_guard lock(mutex);
        if (in_order.empty()) return false;
        latest = in_order.back();
        in_order.pop_back();
        return true;
    }
};

World::World() : owned_(std::make_unique<Owned>()) {}

World::~World() {
    World* const outer = current_;
    WorldScope::Enter(this);
    // One that asks for an ended one while it ends gets a new one, which ends next.
    Owned::One latest;
    while (owned_->TakeLatest(latest)) {
        latest.end(latest.one);
        latest.slot->store(nullptr, std::memory_order_relaxed);
    }
    WorldScope::Enter(outer);
}

void* World::MakeOwn(Kind& kind) {
    static std::atomic<int> last_slot{0};

    const std::lock_guard lock(kind.making);
    if (kind.slot == 0) {
        const int slot = ++last_slot;
        if (slot >= slot_count) Throw(ErrorKind::Overflow, "worlds own too many kinds of things");
        kind.slot = slot;
    }
    Slot& slot = slots_[kind.slot];
    // Another thread of this world may have made it while this one waited for the lock.
    if (void* made_meanwhile = slot.load(std::memory_order_acquire)) return made_meanwhile;
    // Runs under the kind's mutex, so a constructor must not ask for its own kind.
    void* const one = kind.make();
    slot.store(one, std::memory_order_release);
    if (current_) current_->owned_->Add({one, kind.end, &slot});
    return one;
}

void WorldScope::Enter(World* world) {
    World::current_ = world;
    World::slots_ = world ? world->owned_->slots : World::process_slots_;
}

}  // namespace engine
