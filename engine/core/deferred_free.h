#pragma once

namespace engine {

// Lock-free tables hand out plain references, so what they give up may still be read by other threads. It is
// freed when nobody can: a thread may use what it found until it rests, and whatever loops rests between two
// rounds (the frame loop, worker threads, the worker pool, the network). One that never does costs only
// memory, but that of all threads.
class DeferredFree {
  public:
    // Before the thread reads from such a table.
    static void Hold() {
        if (!holding_) BeginHolding();
    }
    // The calling thread has let go of everything it found. Frees what it gave up earlier.
    static void Rest();

    // Nobody can find the object any more: deletes it in a later rest of this thread.
    template <class T>
    static void Free(const T* object) {
        Add({const_cast<T*>(object), [](void* freed) { delete static_cast<T*>(freed); }});
    }

  private:
    struct Item {
        void* object;
        void (*free)(void* object);
    };
    struct Thread;
    struct Threads;

    static void BeginHolding();
    static void Add(Item item);

    static inline constinit thread_local bool holding_ = false;
};

}  // namespace engine
