#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <utility>

namespace engine {

// Where code runs: the process has one world by default (null), and a battle is one of its own. A thread,
// job, routine or queued action runs in the world of whoever started it; managers answer for the world of
// the calling thread.
class World : public std::enable_shared_from_this<World> {
  public:
    World();
    // Ends what Own() has made for it, the latest first, inside this world.
    virtual ~World();

    static World* Current() { return current_; }
    // To take along: null for the process's own world.
    static std::shared_ptr<World> Share() { return current_ ? current_->weak_from_this().lock() : nullptr; }

    // The T that belongs to the world of the calling thread, made on first use. It costs a few instructions.
    // What the constructor of one asks for is made earlier and ends later. The process's own world never
    // ends.
    template <class T>
    static T& Own() {
        void* one = slots_[kind<T>.slot.load(std::memory_order_relaxed)].load(std::memory_order_acquire);
        return *static_cast<T*>(one ? one : MakeOwn(kind<T>));
    }

  private:
    friend class WorldScope;

    static constexpr int slot_count = 1024;
    using Slot = std::atomic<void*>;

    // One for each class that worlds own. Slot 0 stays empty and stands for "none yet".
    struct Kind {
        void* (*make)();
        void (*end)(void* one);
        std::atomic<int> slot{0};
        std::mutex making{};
    };
    template <class T>
    static void* Make() {
        return new T;
    }
    template <class T>
    static void End(void* one) {
        delete static_cast<T*>(one);
    }
    template <class T>
    static inline constinit Kind kind{&Make<T>, &End<T>};

    struct Owned;

    static void* MakeOwn(Kind& kind);

    static inline constinit Slot process_slots_[slot_count] = {};
    static inline constinit thread_local Slot* slots_ = process_slots_;
    static inline constinit thread_local World* current_ = nullptr;

    std::unique_ptr<Owned> owned_;
};

// The calling thread is in this world until the scope ends.
class WorldScope {
  public:
    explicit WorldScope(std::shared_ptr<World> world) : world_(std::move(world)), outer_(World::current_) {
        Enter(world_.get());
    }
    ~WorldScope() { Enter(outer_); }
    WorldScope(const WorldScope&) = delete;
    WorldScope& operator=(const WorldScope&) = delete;

  private:
    friend class World;

    static void Enter(World* world);

    std::shared_ptr<World> world_;
    World* outer_;
};

}  // namespace engine
