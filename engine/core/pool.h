#pragma once

#include <concepts>
#include <cstddef>
#include <deque>
#include <functional>
#include <map>
#include <memory>
#include <new>
#include <set>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

namespace engine {

// Memory for what comes and goes all the time, as the hits, buffs and skills of a battle: what ends leaves
// its place to the next of about the same size, so that a busy battle soon asks the system for nothing more.
// From any thread. The places are kept to the end of the run.
class Pool {
  public:
    static void* Take(size_t size);
    static void Return(void* memory, size_t size) noexcept;
};

// A base for objects that are made with new: they live in the pool.
struct Pooled {
    static void* operator new(size_t size) { return Pool::Take(size); }
    static void operator delete(void* memory, size_t size) noexcept { Pool::Return(memory, size); }
};

// For containers that come and go, or whose items do.
template <class T>
struct PoolAllocator {
    using value_type = T;

    PoolAllocator() = default;
    template <class U>
    PoolAllocator(const PoolAllocator<U>&) {}

    T* allocate(size_t count) {
        static_assert(alignof(T) <= alignof(std::max_align_t));
        return static_cast<T*>(Pool::Take(count * sizeof(T)));
    }
    void deallocate(T* items, size_t count) noexcept { Pool::Return(items, count * sizeof(T)); }
    bool operator==(const PoolAllocator&) const { return true; }
};
template <class T>
using PoolVector = std::vector<T, PoolAllocator<T>>;
template <class T>
using PoolDeque = std::deque<T, PoolAllocator<T>>;
template <class Key>
using PoolSet = std::set<Key, std::less<Key>, PoolAllocator<Key>>;
template <class Key, class T>
using PoolMap = std::map<Key, T, std::less<Key>, PoolAllocator<std::pair<const Key, T>>>;
template <class Key, class T, class Hash = std::hash<Key>>
using PoolHashMap =
    std::unordered_map<Key, T, Hash, std::equal_to<Key>, PoolAllocator<std::pair<const Key, T>>>;
using PoolString = std::basic_string<char, std::char_traits<char>, PoolAllocator<char>>;

// std::make_shared from the pool.
template <class T, class... Arguments>
std::shared_ptr<T> MakePooled(Arguments&&... arguments) {
    return std::allocate_shared<T>(PoolAllocator<T>(), std::forward<Arguments>(arguments)...);
}

// A closure to be called later. std::function asks for memory when it holds more than two words.
class PoolCall {
  public:
    template <std::invocable Closure>
    PoolCall(Closure closure) : kept_(std::make_unique<Kept<Closure>>(std::move(closure))) {}

    void operator()() const { kept_->Call(); }

  private:
    struct Any : Pooled {
        virtual ~Any() = default;
        virtual void Call() = 0;
    };
    template <class Closure>
    struct Kept final : Any {
        explicit Kept(Closure kept) : closure(std::move(kept)) {}
        void Call() override { closure(); }

        Closure closure;
    };

    std::unique_ptr<Any> kept_;
};

}  // namespace engine
