#include "engine/core/main_thread.h"

#include <atomic>
#include <cstdint>
#include <deque>
#include <memory>
#include <mutex>
#include <thread>
#include <utility>

#include "engine/core/guard.h"
#include "engine/core/world.h"

namespace engine {

namespace {

struct Item {
    std::shared_ptr<World> world;
    std::function<void()> work;
};

// Never destroyed: other threads may still post while the process ends.
struct Queue {
    std::atomic<std::thread::id> owner;
    std::mutex mutex;
    std::deque<Item> items;
    uint64_t posted = 0;  // ever, the last ones of which wait in `items`
};

Queue& TheQueue() {
    static Queue& queue = *new Queue;
    return queue;
}

void Run(Item item) {
    const WorldScope scope(std::move(item.world));
    Guard("posted work", item.work);
    // What it captured ends in the same world.
    item.work = nullptr;
}

}  // namespace

void MainThread::Claim() {
    TheQueue().owner = std::this_thread::get_id();
}

bool MainThread::IsCurrent() {
    return TheQueue().owner == std::this_thread::get_id();
}

void MainThread::Post(std::function<void()> work) {
    Queue& queue = TheQueue();
    Item item{World::Share(), std::move(work)};
    const std::lock_guard lock(queue.mutex);
    queue.items.push_back(std::move(item));
    ++queue.posted;
}

void MainThread::Pump() {
    Queue& queue = TheQueue();
    std::unique_lock lock(queue.mutex);
    const uint64_t end = queue.posted;
    // One at a time, so that an item may itself pump or clear.
    while (!queue.items.empty() && queue.posted - queue.items.size() < end) {
        Item item = std::move(queue.items.front());
        queue.items.pop_front();
        lock.unlock();
        Run(std::move(item));
        lock.lock();
    }
}

void MainThread::Clear() {
    Queue& queue = TheQueue();
    std::deque<Item> dropped;
    const std::lock_guard lock(queue.mutex);
    dropped.swap(queue.items);
}

}  // namespace engine
