#pragma once

#include <memory>
#include <utility>

namespace engine {

// Where code runs: the process has one world by default (null), and a battle is one of its own. A thread,
// job, routine or queued action runs in the world of whoever started it; managers answer for the world of
// the calling thread.
class World : public std::enable_shared_from_this<World> {
  public:
    virtual ~World() = default;

    static World* Current() { return current_; }
    // To take along: null for the process's own world.
    static std::shared_ptr<World> Share() { return current_ ? current_->shared_from_this() : nullptr; }

  private:
    friend class WorldScope;

    static inline constinit thread_local World* current_ = nullptr;
};

// The calling thread is in this world until the scope ends.
class WorldScope {
  public:
    explicit WorldScope(std::shared_ptr<World> world)
        : world_(std::move(world)), outer_(std::exchange(World::current_, world_.get())) {}
    ~WorldScope() { World::current_ = outer_; }
    WorldScope(const WorldScope&) = delete;
    WorldScope& operator=(const WorldScope&) = delete;

  private:
    std::shared_ptr<World> world_;
    World* outer_;
};

}  // namespace engine
