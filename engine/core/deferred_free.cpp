/*
 * Objects that were given up are freed only once no thread can still be reading them. Add stamps
 * each with a rising time and queues it with its thread, BeginHolding notes the time at which a
 * thread starts to read, and Rest ends that hold and frees what is no younger than the oldest hold
 * left. One mutex guards the time, the list of threads and the orphans.
 */
#include "engine/core/deferred_free.h"

#include <algorithm>
#include <cstdint>
#include <limits>
#include <mutex>
#include <vector>

#include "engine/core/pool.h"

namespace engine {

namespace {

// The largest time, so that a resting thread never lowers the minimum in Rest. If all threads
// rest, everything is due.
constexpr uint64_t not_holding = std::numeric_limits<uint64_t>::max();

}  // namespace

// Time counts what was given up. A thread that began to hold at time t can reach only what was given up
// later.
struct DeferredFree::Threads {
    struct Waiting {
        Item item;
        uint64_t given_up;
    };

    std::mutex mutex;
    uint64_t time = 0;
    std::vector<Thread*> all;
    PoolDeque<Waiting> orphans;  // of threads that have ended

    // Never destroyed: threads may outlive main().
    static Threads& Instance() {
        static Threads& threads = *new Threads;
        return threads;
    }
};

struct DeferredFree::Thread {
    uint64_t holding_since = not_holding;
    PoolDeque<Threads::Waiting> waiting;

    Thread() {
        Threads& threads = Threads::Instance();
        const std::lock_guard lock(threads.mutex);
        threads.all.push_back(this);
    }
    // Leaving the list also ends this thread's hold. What still waits can't be freed here, as
    // others may be reading it, so a later Rest of some thread takes it over.
    ~Thread() {
        Threads& threads = Threads::Instance();
        const std::lock_guard lock(threads.mutex);
        std::erase(threads.all, this);
        threads.orphans.insert(threads.orphans.end(), waiting.begin(), waiting.end());
    }

    static Thread& Current() {
        static thread_local Thread thread;
        return thread;
    }
};

void DeferredFree::BeginHolding() {
    Thread& thread = Thread::Current();
    Threads& threads = Threads::Instance();
    const std::lock_guard lock(threads.mutex);
    thread.holding_since = threads.time;
    holding_ = true;
}

void DeferredFree::Rest() {
    Thread& thread = Thread::Current();
    Threads& threads = Threads::Instance();
    PoolVector<Item> due;
    {
        const std::lock_guard lock(threads.mutex);
        // Before the minimum is taken, or the thread's own hold would keep back what it gave up
        // itself.
        thread.holding_since = not_holding;
        holding_ = false;
        uint64_t oldest = not_holding;
        for (const Thread* other : threads.all) oldest = std::min(oldest, other->holding_since);
        for (auto* waiting : {&thread.waiting, &threads.orphans}) {
            // If the oldest hold began at 5, what has stamp 5 was given up before it and goes,
            // while stamp 6 stays.
            while (!waiting->empty() && waiting->front().given_up <= oldest) {
                due.push_back(waiting->front().item);
                waiting->pop_front();
            }
        }
    }
    // Outside the lock: what is freed may give up more.
    for (const Item& item : due) item.free(item.object);
}

void DeferredFree::Add(Item item) {
    Thread& thread = Thread::Current();
    Threads& threads = Threads::Instance();
    const std::lock_guard lock(threads.mutex);
    thread.waiting.push_back({item, ++threads.time});
}

}  // namespace engine
