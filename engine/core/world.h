#pragma once

#include <atomic>
#include <memory>
#include <mutex>
#include <utility>

namespace engine {

// How the one T of a world is made and ended. A source file has these functions: INSTANCE(T), outside of all
// namespaces. Without that line a program that uses T cannot be linked.
template <class T>
struct InstanceOf {
    friend void* MakeOne(InstanceOf);
    friend void EndOne(InstanceOf, void* one);
};
#define INSTANCE(...)                                                  \
    namespace engine {                                                 \
    [[maybe_unused]] void* MakeOne(InstanceOf<__VA_ARGS__>) {          \
        return new __VA_ARGS__;                                        \
    }                                                                  \
    [[maybe_unused]] void EndOne(InstanceOf<__VA_ARGS__>, void* one) { \
        delete static_cast<__VA_ARGS__*>(one);                         \
    }                                                                  \
    }

// The same for what a single source file knows.
template <class T>
struct LocalInstance {
    friend void* MakeOne(LocalInstance) { return new T; }
    friend void EndOne(LocalInstance, void* one) { delete static_cast<T*>(one); }
};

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
    template <class T, class Instance = LocalInstance<T>>
    static T& Own() {
        Kind& kind = kind_of<Instance>;
        void* one = slots_[kind.slot.load(std::memory_order_relaxed)].load(std::memory_order_acquire);
        return *static_cast<T*>(one ? one : MakeOwn(kind));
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
    template <class Instance>
    static void* Make() {
        return MakeOne(Instance());
    }
    template <class Instance>
    static void End(void* one) {
        EndOne(Instance(), one);
    }
    template <class Instance>
    static inline constinit Kind kind_of{&Make<Instance>, &End<Instance>};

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
